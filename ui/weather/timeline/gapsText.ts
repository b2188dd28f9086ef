import { HOUR_MS } from '../../../common/utcTime';
import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import type { Passage } from '../../routing/passage/reckonPassage';
import { dayAndClockText } from '../times';
import { unknownOnTheWay } from './routeWeather';
import { timeline } from './texts';

const GAPS = {
  wind: { all: timeline.noWind, part: timeline.windUnknown },
  sea: { all: timeline.noSea, part: timeline.seaUnknown },
};

/** For how long wind and sea aren't known on the way; empty where they are all the time. */
export function gapsText(passage: Passage, language: ContentLanguage): string[] {
  return (['wind', 'sea'] as const).flatMap((part) => {
    const unknown = unknownOnTheWay(passage, part);
    if (!unknown) return [];
    const isAll = unknown.hours * HOUR_MS >= passage.arrivalMs - passage.departureMs;
    const from = dayAndClockText(unknown.fromMs, language);
    const values = { hours: formatDaysHoursMinutes(unknown.hours), from };
    return [textsIn(language)(GAPS[part][isAll ? 'all' : 'part'], values)];
  });
}
