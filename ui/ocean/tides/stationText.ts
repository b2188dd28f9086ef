import { METRES_PER_NM } from '../../../common/sphere';
import { SAME_HEIGHTS_NM, type TidePrediction } from '../../../common/tideService';
import { formatNumber } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import { tides } from '../oceanTexts';

/**
 * Names the station that a tide belongs to, with its distance from the place, and those that it is compared with, if any. Empty
 * if the heights come from a global model.
 */
export function stationText({ station, other_stations = [] }: TidePrediction, t: TextLookup): string {
  if (!station) return '';
  const distanceNm = (1000 * station.distance_km) / METRES_PER_NM;
  const name = t(station.is_elsewhere ? tides.elsewhere : tides.station, {
    name: station.name,
    nm: formatNumber(distanceNm, 1),
  });
  const others = other_stations.map((other) => other.name).join(', ');
  if (others) return `${name}. ${t(tides.compared, { others })}`;
  return distanceNm > SAME_HEIGHTS_NM ? `${name}. ${t(tides.notCompared)}` : name;
}
