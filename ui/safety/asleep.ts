import { inBothLanguages, type Text } from '../core/i18n/texts';
import { reportProblem } from '../core/store/problems';
import { formatDayAndTime } from './formats';

/**
 * Longest gap between two looks; a hidden page is throttled to one a minute. After a longer one the computer has
 * slept, or its clock was set: that time counts for nothing.
 */
export const ASLEEP_MS = 90_000;

/** After such a gap the crew would take the quiet for a watch that was kept. `text` names both times. */
export function tellGap(id: string, text: Text, from: number | null, to: number | null) {
  if (from === null || to === null || to - from <= ASLEEP_MS) return;
  const clock = (time: number) => inBothLanguages((language) => formatDayAndTime(time, language));
  reportProblem({ id, text, values: { from: clock(from), to: clock(to) } });
}
