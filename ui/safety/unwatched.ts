import type { Interruption } from '../../common/interruption';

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

/** Null when the sailor has closed the window himself, and the next one opened soon. */
export const unwatchedSince = ({ from, isClosed }: Interruption, now: number): number | null =>
  isClosed && now - from < TOO_SHORT_MS ? null : from;
