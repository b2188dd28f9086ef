import type { LatLng } from '../../../common/sphere';
import { weatherAt } from '../../weather/at/weatherAt';
import { weatherOnHand } from '../../weather/at/weatherOnHand';
import type { DriftInputs } from './drift';

/** What is on hand of the weather at a mark. Nothing is fetched for it: there may be no network. */
export function weatherAtMark(mark: LatLng, timeMs: number): Pick<DriftInputs, 'wind' | 'current'> {
  const { wind, current } = weatherAt(weatherOnHand(), mark, timeMs);
  return {
    wind: wind && { speedKn: wind.value.speed, fromDeg: wind.value.direction },
    current: current && { speedKn: current.value.velocity, toDeg: current.value.direction },
  };
}
