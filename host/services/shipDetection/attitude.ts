import { FRESH_MS } from '../../../common/shipDetection';

/** How the boat stood, as it was told at that moment. */
export interface Attitude {
  at: number;
  headingDeg: number | null;
  heelDeg: number | null;
}

/** A boat goes on turning for as long as it was seen to turn. */
const FURTHEST = 2;

/** How the boat stood when a picture was taken: it may turn by several degrees from one word of it to the next. */
export function attitudeAt(told: readonly Attitude[], at: number): Attitude {
  const next = told.findIndex((one) => one.at >= at);
  const nearest = next < 0 ? told.length - 1 : next;
  const [before, after] = [told[nearest - 1], told[nearest]];
  if (!after || Math.abs(at - after.at) > FRESH_MS) return { at, headingDeg: null, heelDeg: null };
  if (!before || before.headingDeg === null || after.headingDeg === null || after.at - before.at > FRESH_MS) {
    return { ...after, at };
  }
  const turn = ((after.headingDeg - before.headingDeg + 540) % 360) - 180;
  const part = Math.min(FURTHEST, (at - before.at) / (after.at - before.at));
  return { at, headingDeg: (before.headingDeg + turn * part + 720) % 360, heelDeg: after.heelDeg };
}
