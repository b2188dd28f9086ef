import { FilterLegend } from '../../core/map/places/FilterLegend';
import { CellSources } from './CellSources';
import { portsLegend as texts } from './objectTexts';
import { PORT_KINDS, usePortFacilityFilter } from './portKinds';

/** The legend of the harbours on electronic charts and their parts, such as quays and cranes. It also filters them. */
export function PortsLegend() {
  const filter = usePortFacilityFilter();
  return <FilterLegend title={texts.title} kinds={PORT_KINDS} filter={filter} source={<CellSources />} />;
}
