import { inBothLanguages, type Text } from '../core/i18n/texts';
import { reportProblem } from '../core/store/problems';
import { formatDayAndTime } from './formats';

/**
 * Longest pause between two checks of a running watch: browsers throttle the timers of a hidden page to one a minute.
 * After a longer one the computer has slept or its clock was set, so the time in between isn't counted.
 */
export const ASLEEP_MS = 90_000;

/**
 * Reports a problem if the pause between two checks was longer than `ASLEEP_MS`, because the crew believes that the
 * watch was running. `text` has the placeholders `from` and `to`.
 */
export function reportGap(id: string, text: Text, from: number | null, to: number | null) {
  if (from === null || to === null || to - from <= ASLEEP_MS) return;
  const dayAndTime = (timeMs: number) => inBothLanguages((language) => formatDayAndTime(timeMs, language));
  reportProblem({ id, text, values: { from: dayAndTime(from), to: dayAndTime(to) } });
}
