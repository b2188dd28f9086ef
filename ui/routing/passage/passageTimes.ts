import { HOUR_MS } from '../../../common/utcTime';
import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { routeStats } from '../../planning/routes/routeTexts';
import type { Passage } from './simulatePassage';

/** How long a passage takes: "2d 14h10". One that is computed only in part takes longer than that: "> 365d 2h". */
export const durationText = ({
  departureMs,
  arrivalMs,
  laterLegsNm,
}: Pick<Passage, 'departureMs' | 'arrivalMs' | 'laterLegsNm'>) =>
  `${laterLegsNm.length > 0 ? '> ' : ''}${formatDaysHoursMinutes((arrivalMs - departureMs) / HOUR_MS)}`;

/** Day and time of the arrival, if the passage is computed that far. */
export const arrivalText = (
  { arrivalMs, laterLegsNm }: Pick<Passage, 'arrivalMs' | 'laterLegsNm'>,
  language: ContentLanguage,
) =>
  laterLegsNm.length > 0 ? textsIn(language)(routeStats.afterAYear) : dayAndClockText(arrivalMs, language);
