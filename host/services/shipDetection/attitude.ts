import { FRESH_MS } from '../../../common/shipDetection';

/** The boat's heading and heel at one moment. */
export interface Attitude {
  timeMs: number;
  headingDeg: number | null;
  heelDeg: number | null;
}

/**
 * How far the turn between the last two reports is extrapolated, in intervals since the earlier one: 1 is the time of the last
 * report, 2 is one interval later.
 */
const MAX_SHARE = 2;

/**
 * The boat's attitude when an image was taken. The heading is interpolated between the reports, because the boat can turn by
 * several degrees from one to the next.
 */
export function attitudeAt(reports: readonly Attitude[], timeMs: number): Attitude {
  const next = reports.findIndex((report) => report.timeMs >= timeMs);
  const index = next < 0 ? reports.length - 1 : next;
  const before = reports[index - 1];
  const after = reports[index];
  if (!after || Math.abs(timeMs - after.timeMs) > FRESH_MS)
    return { timeMs, headingDeg: null, heelDeg: null };
  const intervalMs = before ? after.timeMs - before.timeMs : Number.POSITIVE_INFINITY;
  if (!before || before.headingDeg === null || after.headingDeg === null || intervalMs > FRESH_MS) {
    return { ...after, timeMs };
  }
  const turnDeg = ((after.headingDeg - before.headingDeg + 540) % 360) - 180;
  const share = Math.min(MAX_SHARE, (timeMs - before.timeMs) / intervalMs);
  return { timeMs, headingDeg: (before.headingDeg + turnDeg * share + 720) % 360, heelDeg: after.heelDeg };
}
