/*
 * Writes turns of the tide as text, grouped by the day text of their times. No turns give no
 * lines.
 */
import type { ContentLanguage } from '../../core/i18n/language';
import type { TextLookup } from '../../core/i18n/texts';
import { clockText, dayText } from '../../core/i18n/times';
import { common } from '../../core/kit/texts';
import { tides } from '../oceanTexts';
import { heightText, type TideRange } from './tideRange';

/** High and low waters, a line for each UTC day: "Fri 25 Dec: HW 13:42 6.4 m · LW 19:50 1.2 m". */
export function turnLines(turns: TideRange['turns'], t: TextLookup, language: ContentLanguage): string[] {
  // A Set keeps the order of insertion, so the days follow the order of the turns.
  const days = [...new Set(turns.map(({ timeMs }) => dayText(timeMs, language)))];
  return days.map((day) => {
    const turnsOfDay = turns.filter(({ timeMs }) => dayText(timeMs, language) === day);
    // The slice keeps five characters of the clock text, such as "13:42".
    const heights = turnsOfDay.map(
      (turn) =>
        `${t(turn.isHigh ? tides.highWater : tides.lowWater)} ${clockText(turn.timeMs).slice(0, 5)} ${heightText(turn)}`,
    );
    return `${day}${t(common.colon)} ${heights.join(' · ')}`;
  });
}
