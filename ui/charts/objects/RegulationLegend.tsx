import { FilterLegend } from '../../core/map/places/FilterLegend';
import { CellSources } from './CellSources';
import { REGULATION_KINDS, useRegulationAreaFilter } from './regulationKinds';
import { regLegend as texts } from './texts';

export function RegulationLegend() {
  const filter = useRegulationAreaFilter();
  return (
    <FilterLegend
      title={texts.title}
      kinds={REGULATION_KINDS}
      filter={filter}
      width={280}
      source={<CellSources />}
    />
  );
}
