import type { LatLng } from '../../../common/sphere';
import { resolveCurrentAt } from '../../ocean/currents/currentSources';
import { weatherAt } from '../../weather/at/weatherAt';
import { weatherOnHand } from '../../weather/at/weatherOnHand';
import type { DriftInputs } from './drift';

/** What is on hand of wind and water at a mark. Nothing is fetched for it: there may be no network. */
export function weatherAtMark(mark: LatLng, timeMs: number): Pick<DriftInputs, 'wind' | 'current'> {
  const onHand = weatherOnHand();
  const { wind } = weatherAt(onHand, mark, timeMs);
  const current = resolveCurrentAt(onHand, mark, timeMs);
  return {
    wind: wind && { speedKn: wind.value.speed, fromDeg: wind.value.direction },
    current: current && { speedKn: current.velocity, toDeg: current.direction },
  };
}
