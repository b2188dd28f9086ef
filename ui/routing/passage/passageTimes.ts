import { HOUR_MS } from '../../../common/utcTime';
import { formatDaysHours, formatDaysHoursMinutes } from '../../core/i18n/durations';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { routeStats } from '../../planning/routes/routeTexts';
import type { Passage } from './simulatePassage';

/** How long a passage takes: "2d 14h10". The rest of one that is computed only in part is estimated in days: "≈ 1520d". */
export function durationText({
  departureMs,
  arrivalMs,
  distanceNm,
  laterLegsNm,
}: Pick<Passage, 'departureMs' | 'arrivalMs' | 'distanceNm' | 'laterLegsNm'>): string {
  const hours = (arrivalMs - departureMs) / HOUR_MS;
  if (laterLegsNm.length === 0) return formatDaysHoursMinutes(hours);
  const laterNm = laterLegsNm.reduce((sum, nm) => sum + nm, 0);
  const days = Math.round((hours * distanceNm) / (distanceNm - laterNm) / 24);
  return `≈ ${formatDaysHours(24 * days)}`;
}

/** Day and time of the arrival, if the passage is computed that far. */
export const arrivalText = (
  { arrivalMs, laterLegsNm }: Pick<Passage, 'arrivalMs' | 'laterLegsNm'>,
  language: ContentLanguage,
) =>
  laterLegsNm.length > 0 ? textsIn(language)(routeStats.afterMonths) : dayAndClockText(arrivalMs, language);
