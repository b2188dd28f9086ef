import { FilterLegend } from '../../core/map/places/FilterLegend';
import { CellSources } from './CellSources';
import { PORT_KINDS, usePortFacilityFilter } from './portKinds';
import { portsLegend as texts } from './texts';

export function PortsLegend() {
  const filter = usePortFacilityFilter();
  return (
    <FilterLegend
      title={texts.title}
      kinds={PORT_KINDS}
      filter={filter}
      width={270}
      source={<CellSources />}
    />
  );
}
