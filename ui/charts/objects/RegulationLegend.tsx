import { FilterLegend } from '../../core/map/places/FilterLegend';
import { CellSources } from './CellSources';
import { regLegend as texts } from './objectTexts';
import { REGULATION_KINDS, useRegulationAreaFilter } from './regulationKinds';

/** The legend of the regulated areas, which also filters them. */
export function RegulationLegend() {
  const filter = useRegulationAreaFilter();
  return (
    <FilterLegend title={texts.title} kinds={REGULATION_KINDS} filter={filter} source={<CellSources />} />
  );
}
