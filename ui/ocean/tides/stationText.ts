import { METRES_PER_NM } from '../../../common/sphere';
import type { TidePrediction } from '../../../common/tideService';
import { formatNumber } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import { tides } from '../oceanTexts';

/**
 * Names the station that a tide belongs to, with its distance from the place, and those that it is compared with. Empty if the
 * heights come from a global model.
 */
export function stationText({ station, other_stations = [] }: TidePrediction, t: TextLookup): string {
  if (!station) return '';
  const name = t(station.is_elsewhere ? tides.elsewhere : tides.station, {
    name: station.name,
    nm: formatNumber((1000 * station.distance_km) / METRES_PER_NM, 1),
  });
  const others = other_stations.map((other) => other.name).join(', ');
  return others ? `${name}. ${t(tides.compared, { others })}` : name;
}
