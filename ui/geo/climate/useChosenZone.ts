import { useChartPlace } from '../../core/session/useChartPlace';
import { nearestZoneId } from './oceanZones';
import { useZoneChoice } from './zoneChoice';

let first: string | null | undefined;

/** At first the zone where the chart opened. */
function firstZoneId(): string | null {
  const { lat, lng } = useChartPlace.getState().center;
  first ??= nearestZoneId(lat, lng);
  return first;
}

export const useChosenZoneId = () => useZoneChoice(({ id }) => (id === undefined ? firstZoneId() : id));
