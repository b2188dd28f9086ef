import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import { realPosition } from '../ship/openBoat';
import { trueWind } from '../signalk/trueWind';
import { useSignalK } from '../signalk/useSignalK';

/** A strong wind that the boat measures, and where. */
export interface MeasuredGale extends LatLng {
  /** Mean of ten minutes, rounded. */
  knots: number;
}

/** Below this wind no verdict on a passage depends on what is measured. */
const GALE_KN = 30;
const SAMPLE_MS = 30_000;
const MEAN_MS = 10 * 60_000;

/** The gale that the real boat is in, by her own instruments. Null in less wind, and until the wind has been measured for ten minutes. */
export const useMeasuredGale = create<{ gale: MeasuredGale | null }>()(() => ({ gale: null }));

interface WindSample {
  /** Monotonic milliseconds: unaffected when the user sets the clock. */
  atMs: number;
  knots: number;
}

/** Returns the mean wind of the last ten minutes; null if it hasn't been measured for that long. */
export function tenMinuteMean(samples: readonly WindSample[], nowMs: number): number | null {
  const recent = samples.filter(({ atMs }) => nowMs - atMs <= MEAN_MS);
  const [first] = recent;
  if (!first || nowMs - first.atMs < MEAN_MS - 2 * SAMPLE_MS) return null;
  return recent.reduce((sum, { knots }) => sum + knots, 0) / recent.length;
}

/** Measures the mean wind. Returns the clean-up. */
export function openMeasuredGale(): () => void {
  let samples: readonly WindSample[] = [];
  const timer = setInterval(() => {
    const wind = trueWind(useSignalK.getState().data, Date.now());
    const nowMs = performance.now();
    // A silent sensor says nothing of the wind now, whatever it measured before.
    samples = wind
      ? [...samples.filter(({ atMs }) => nowMs - atMs <= MEAN_MS), { atMs: nowMs, knots: wind.speedKn }]
      : [];
    const knots = Math.round(tenMinuteMean(samples, nowMs) ?? 0);
    const position = realPosition();
    const { gale } = useMeasuredGale.getState();
    if (knots <= GALE_KN || !position) {
      if (gale) useMeasuredGale.setState({ gale: null });
    } else if (gale?.knots !== knots)
      useMeasuredGale.setState({ gale: { lat: position.lat, lng: position.lng, knots } });
  }, SAMPLE_MS);
  return () => clearInterval(timer);
}
