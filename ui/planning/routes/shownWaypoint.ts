import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import { contentLanguage } from '../../core/i18n/language';
import type { TextLookup } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { hoursToWait, waitsOn } from './computedPassage';
import { withFullNote } from './positionDoubt';
import { waiting as texts } from './routeTexts';
import type { UserRoute, UserWaypoint } from './userRoute';

/**
 * Waypoint name like "WAIT 18h", short because plotters show 13 characters. Hours are rounded up, so that the boat
 * doesn't leave too early.
 */
export const waitName = (hours: number, t: TextLookup) =>
  t(texts.name, { hours: Math.ceil(Math.round(hours * 60) / 60) });

/**
 * A waypoint as lists, files and links tell it: with the doubt about its position, and the wait that the boat has there. For another
 * departure than the computed one, only the end of the wait is known.
 */
export function shownWaypoint(route: UserRoute, waypoint: UserWaypoint, t: TextLookup) {
  const shown = withFullNote(waypoint, t);
  const wait = waitsOn(route).find(({ waypointId }) => waypointId === waypoint.id);
  if (!wait || !route.computedPassage) return shown;
  const { fromMs, untilMs, isForStream } = wait;
  const delayMs = (route.plan?.departureMs ?? Date.now()) - route.computedPassage.departureMs;
  const hours = hoursToWait(wait, fromMs + delayMs);
  if (hours === 0 || (delayMs !== 0 && isForStream)) return shown;
  const [begin = '', end = ''] = [fromMs, untilMs].map((timeMs) =>
    dayAndClockText(timeMs, contentLanguage()),
  );
  const text = delayMs !== 0 ? texts.hereUntil : isForStream ? texts.hereForStream : texts.hereForWeather;
  const note = t(text, { time: formatDaysHoursMinutes(hours), begin, end });
  return {
    ...shown,
    name: shown.name || (delayMs === 0 ? waitName(hours, t) : t(texts.anyHours)),
    note: [shown.note, note].filter(Boolean).join('. '),
  };
}
