import { formatDaysHoursMinutes } from '../core/i18n/durations';
import { formatLatLng2 } from '../core/i18n/format';
import { contentLanguage } from '../core/i18n/language';
import type { TextLookup } from '../core/i18n/texts';
import { dayAndClockText } from '../core/i18n/times';
import type { Wait } from './isochroneResult';
import { waiting as texts } from './texts';

/** Text that says where the boat waits, for how long, why, and until when. */
export const waitText = (wait: Wait, t: TextLookup) =>
  t(wait.isForStream ? texts.forStream : texts.forWeather, {
    time: formatDaysHoursMinutes(wait.hours),
    place: formatLatLng2(wait.lat, wait.lng),
    begin: dayAndClockText(wait.time, contentLanguage()),
    end: dayAndClockText(wait.endMs, contentLanguage()),
  });
