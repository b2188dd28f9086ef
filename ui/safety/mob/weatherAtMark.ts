import type { LatLng } from '../../../common/sphere';
import { resolveCurrentAt } from '../../ocean/currents/currentSources';
import { getLoadedWeather } from '../../weather/at/getLoadedWeather';
import { loadedWeatherForWarnings, weatherAt } from '../../weather/at/weatherAt';
import { type DriftInputs, type MeanCurrent, meanCurrent } from './drift';

/**
 * The forecasts that are already loaded. Nothing is fetched for the mark of a man overboard, because there may be no network.
 */
const newestOnHand = () => loadedWeatherForWarnings(getLoadedWeather(), Date.now());

/** The forecast wind at a mark; null when no loaded forecast covers it. */
export function windAtMark(mark: LatLng, timeMs: number): DriftInputs['wind'] {
  const { wind } = weatherAt(newestOnHand(), mark, timeMs);
  return wind && { speedKn: wind.value.speed, fromDeg: wind.value.direction };
}

const STEP_MS = 1_800_000;
/** Limits the work for a mark that hasn't been cancelled for days. */
const MAX_STEPS = 48;

/** The mean current at a mark between two times. It can be near zero if the tide turned in between. Null while unknown. */
export function currentAtMark(mark: LatLng, fromMs: number, toMs: number): MeanCurrent | null {
  const onHand = newestOnHand();
  const steps = Math.min(MAX_STEPS, Math.max(1, Math.ceil((toMs - fromMs) / STEP_MS)));
  return meanCurrent(
    Array.from({ length: steps }, (_, i) => {
      const current = resolveCurrentAt(onHand, mark, fromMs + ((i + 0.5) / steps) * (toMs - fromMs));
      return current && { speedKn: current.velocity, toDeg: current.direction };
    }),
  );
}
