import { useText } from '../../core/i18n/texts';
import { FilterLegend } from '../../core/map/places/FilterLegend';
import { ACTIVITY_KINDS, usePingRegulationFilter } from './activityKinds';
import { ping, pingRegLegend } from './texts';

/** The legend of the regulations from PING, a service of the French hydrographic office. It also filters them. */
export function PingRegulationLegend() {
  const t = useText();
  const filter = usePingRegulationFilter();
  return (
    <FilterLegend
      title={pingRegLegend.title}
      kinds={ACTIVITY_KINDS}
      filter={filter}
      source={t(ping.source)}
    />
  );
}
