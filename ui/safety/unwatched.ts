import type { Interruption } from '../../common/interruption';

/** A period in which the program didn't run though a watch was on, in epoch milliseconds. */
export type Gap = readonly [from: number, to: number];

/**
 * A window that the sailor closed for less than this leaves no gap, and a watch shorter than this doesn't separate two
 * gaps.
 */
const NEGLIGIBLE_MS = 60_000;
/** Maximum number of listed gaps: the strip that lists them must leave room for an alarm. */
const MAX_GAPS = 4;

const merged = ([from]: Gap, [, to]: Gap): Gap => [from, to];

/**
 * Adds a gap to the earlier ones. If it follows the last one at once, it extends that one. If there are more than
 * `MAX_GAPS`, the two oldest are merged.
 */
export function withGap(gaps: readonly Gap[], gap: Gap): Gap[] {
  const last = gaps.at(-1);
  if (last && gap[0] - last[1] < NEGLIGIBLE_MS) return [...gaps.slice(0, -1), merged(last, gap)];
  const [first, second, ...others] = gaps;
  const earlierGaps = first && second && gaps.length >= MAX_GAPS ? [merged(first, second), ...others] : gaps;
  return [...earlierGaps, gap];
}

/** Start of an interruption of the watches; null if the sailor closed the window, and the program soon reopened it. */
export const unwatchedSince = (
  { from, isClosed }: Pick<Interruption, 'from' | 'isClosed'>,
  now: number,
): number | null => (isClosed && now - from < NEGLIGIBLE_MS ? null : from);
