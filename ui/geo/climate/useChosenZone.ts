import { useChartPlace } from '../../core/session/useChartPlace';
import { nearestZoneId } from './oceanZones';
import { useZoneChoice } from './zoneChoice';

/** Cached, so that the default stays the same when the chart moves. */
let defaultZoneId: string | null | undefined;

/** Returns the zone nearest to the chart's centre at the first call. */
function getDefaultZoneId(): string | null {
  const { lat, lng } = useChartPlace.getState().center;
  defaultZoneId ??= nearestZoneId(lat, lng);
  return defaultZoneId;
}

/** The id of the selected ocean zone; null if the sailor has closed it. Until one is selected, the zone where the chart opened. */
export const useChosenZoneId = () => useZoneChoice(({ id }) => (id === undefined ? getDefaultZoneId() : id));
