import { type LatLng, placeOnLeg } from '../../../common/sphere';
import { isSunUp } from '../../geo/time/sun';

export interface SunEvent {
  type: 'sunrise' | 'sunset';
  timeMs: number;
}

type TimedPosition = LatLng & { timeMs: number };

const PRECISION_MS = 30_000;

/** The sunrises and sunsets on a passage, at the boat's position. Their times are found by bisection. */
export function buildSunEvents(moments: readonly TimedPosition[]): SunEvent[] {
  return moments.slice(1).flatMap((to, i) => {
    const from = moments[i] as TimedPosition;
    const wasUp = isSunUp(from.lat, from.lng, from.timeMs);
    if (isSunUp(to.lat, to.lng, to.timeMs) === wasUp) return [];
    let [before, after] = [from.timeMs, to.timeMs];
    while (after - before > PRECISION_MS) {
      const half = (before + after) / 2;
      const { lat, lng } = placeOnLeg(from, to, (half - from.timeMs) / (to.timeMs - from.timeMs));
      if (isSunUp(lat, lng, half) === wasUp) before = half;
      else after = half;
    }
    return [{ type: wasUp ? 'sunset' : 'sunrise', timeMs: after }];
  });
}

/** A day or a night on a passage. */
export interface SunBand {
  isNight: boolean;
  fromMs: number;
  toMs: number;
}

/** Divides a passage into days and nights. */
export function sunBands(moments: readonly TimedPosition[]): SunBand[] {
  const [first, last] = [moments[0], moments.at(-1)];
  if (!first || !last) return [];
  const boundariesMs = [first.timeMs, ...buildSunEvents(moments).map(({ timeMs }) => timeMs), last.timeMs];
  const beginsAtNight = !isSunUp(first.lat, first.lng, first.timeMs);
  return boundariesMs.slice(1).map((toMs, i) => ({
    isNight: beginsAtNight === (i % 2 === 0),
    fromMs: boundariesMs[i] as number,
    toMs,
  }));
}
