import { formatDaysHoursMinutes } from '../core/i18n/durations';
import { formatLatLng2 } from '../core/i18n/format';
import { contentLanguage } from '../core/i18n/language';
import type { TextLookup } from '../core/i18n/texts';
import { dayAndClockText } from '../core/i18n/times';
import type { Wait } from './isochroneResult';
import { waiting as texts } from './texts';

const valuesOf = (wait: Wait) => ({
  time: formatDaysHoursMinutes(wait.hours),
  place: formatLatLng2(wait.lat, wait.lng),
  begin: dayAndClockText(wait.time, contentLanguage()),
  end: dayAndClockText(wait.endMs, contentLanguage()),
});

/** Text that says where the boat waits, for how long, why, and until when. */
export const waitText = (wait: Wait, t: TextLookup) =>
  t(wait.isForStream ? texts.forStream : texts.forWeather, valuesOf(wait));

/** Like `waitText`, but without the position: for a mark on the chart. */
export const waitHereText = (wait: Wait, t: TextLookup) =>
  t(wait.isForStream ? texts.hereForStream : texts.hereForWeather, valuesOf(wait));

/**
 * Waypoint name like "WAIT 18h", short because plotters show 13 characters. Hours are rounded up, so that the boat
 * doesn't leave too early.
 */
export const waitName = ({ hours }: Wait, t: TextLookup) =>
  t(texts.name, { hours: Math.ceil(Math.round(hours * 60) / 60) });
