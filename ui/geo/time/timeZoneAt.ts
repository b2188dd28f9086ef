import lookUpZone from '@photostructure/tz-lookup';
import { isInTerritorialWaters } from '../../../common/land/territorialWaters';
import { foldLongitude } from '../../../common/sphere';

/**
 * The zone that clocks keep at a position, at sea the nautical one: "Europe/Paris", "Etc/GMT+2". Throws until the land
 * has loaded.
 */
export function timeZoneAt(lat: number, lng: number): string {
  if (isInTerritorialWaters({ lat, lng })) return lookUpZone(lat, foldLongitude(lng));
  const hoursWest = -Math.round(foldLongitude(lng) / 15);
  // In these names, a plus stands for west.
  return hoursWest === 0 ? 'Etc/GMT' : `Etc/GMT${hoursWest > 0 ? '+' : ''}${hoursWest}`;
}

/** "+05:30" */
export function formatUtcOffsetHours(hours: number): string {
  const minutes = Math.round(Math.abs(hours) * 60);
  const [hh, mm] = [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0'));
  return `${hours >= 0 ? '+' : '-'}${hh}:${mm}`;
}
