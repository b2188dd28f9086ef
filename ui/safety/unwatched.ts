import type { Interruption } from '../../common/interruption';
import { DAY_MS } from '../../common/utcTime';

/** While nobody watched, in epoch milliseconds. */
export type Gap = readonly [from: number, to: number];

/** A program that dies again so soon has kept no watch in between. */
const TOO_SHORT_MS = 60_000;
/** The strip that names them must leave room for an alarm. */
const MOST = 4;

const joined = ([from]: Gap, [, to]: Gap): Gap => [from, to];

/** The gaps of one night with the newest; of too many the oldest become one. */
export function withGap(gaps: readonly Gap[], gap: Gap): Gap[] {
  const last = gaps.at(-1);
  if (last && gap[0] - last[1] < TOO_SHORT_MS) return [...gaps.slice(0, -1), joined(last, gap)];
  const [first, second, ...others] = gaps;
  const known = first && second && gaps.length >= MOST ? [joined(first, second), ...others] : gaps;
  return [...known, gap];
}

/** How much sooner than the host a page may have noted its last moment. */
const NOTED_MS = 15_000;

/**
 * When the program died, or null when it ended in order. `leftAt` is when the page noted last that it kept a watch: only
 * that outlives host and launcher, or the computer.
 */
export function diedAt(interruption: Interruption | null, leftAt: number | null, now: number): number | null {
  const heardAt = interruption?.from ?? null;
  if (leftAt !== null && leftAt <= now && now - leftAt < DAY_MS) {
    return heardAt !== null && heardAt - leftAt < NOTED_MS ? heardAt : leftAt;
  }
  const hasComeBack = interruption?.isClosed && now - interruption.from < TOO_SHORT_MS;
  return hasComeBack ? null : heardAt;
}
