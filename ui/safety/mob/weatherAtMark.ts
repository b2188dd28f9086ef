import type { LatLng } from '../../../common/sphere';
import { resolveCurrentAt } from '../../ocean/currents/currentSources';
import { judgingOnHand, weatherAt } from '../../weather/at/weatherAt';
import { weatherOnHand } from '../../weather/at/weatherOnHand';
import { type DriftInputs, meanCurrent } from './drift';

// Nothing is fetched for a mark: there may be no network. What is on hand has to do.
const newestOnHand = () => judgingOnHand(weatherOnHand(), Date.now());

export function windAtMark(mark: LatLng, timeMs: number): DriftInputs['wind'] {
  const { wind } = weatherAt(newestOnHand(), mark, timeMs);
  return wind && { speedKn: wind.value.speed, fromDeg: wind.value.direction };
}

const STEP_MS = 1_800_000;
/** Of a mark that nobody has cancelled for days. */
const MOST_STEPS = 48;

/** The water's movement at a mark from one time to another, as a mean: a tide carries a person out and back again. */
export function currentAtMark(mark: LatLng, fromMs: number, toMs: number): DriftInputs['current'] {
  const onHand = newestOnHand();
  const steps = Math.min(MOST_STEPS, Math.max(1, Math.ceil((toMs - fromMs) / STEP_MS)));
  return meanCurrent(
    Array.from({ length: steps }, (_, i) => {
      const current = resolveCurrentAt(onHand, mark, fromMs + ((i + 0.5) / steps) * (toMs - fromMs));
      return current && { speedKn: current.velocity, toDeg: current.direction };
    }),
  );
}
