import { HOUR_MS } from '../../../common/utcTime';
import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import { contentLanguage } from '../../core/i18n/language';
import type { TextLookup } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { withFullNote } from './positionDoubt';
import { waiting as texts } from './routeTexts';
import { type UserRoute, type UserWaypoint, waitsOn } from './userRoute';

/**
 * Waypoint name like "WAIT 18h", short because plotters show 13 characters. Hours are rounded up, so that the boat
 * doesn't leave too early.
 */
export const waitName = (hours: number, t: TextLookup) =>
  t(texts.name, { hours: Math.ceil(Math.round(hours * 60) / 60) });

/** A boat that leaves so much earlier than computed passes before the bad weather. */
const MUCH_EARLIER_MS = 3 * HOUR_MS;

/** The name and note of the wait that a route has at a waypoint. For a departure that wasn't computed, only its end is known. */
function waitAt(route: UserRoute, waypointId: string, t: TextLookup) {
  const wait = waitsOn(route)?.find((other) => other.waypointId === waypointId);
  const computedMs = route.computedPassage?.departureMs ?? 0;
  const departureMs = route.plan?.departureMs ?? Date.now();
  if (!wait || departureMs < computedMs - MUCH_EARLIER_MS || departureMs > wait.untilMs) return null;
  const { fromMs, untilMs, isForStream } = wait;
  const hours = (untilMs - fromMs) / HOUR_MS;
  const [begin = '', end = ''] = [fromMs, untilMs].map((timeMs) =>
    dayAndClockText(timeMs, contentLanguage()),
  );
  const values = { time: formatDaysHoursMinutes(hours), begin, end };
  if (departureMs === computedMs)
    return {
      name: waitName(hours, t),
      note: t(isForStream ? texts.hereForStream : texts.hereForWeather, values),
    };
  return isForStream ? null : { name: t(texts.anyHours), note: t(texts.hereUntil, values) };
}

/** A waypoint as lists, files and links tell it: with the doubt about its position, and the wait that the boat has there. */
export function shownWaypoint(route: UserRoute, waypoint: UserWaypoint, t: TextLookup) {
  const shown = withFullNote(waypoint, t);
  const wait = waitAt(route, waypoint.id, t);
  const note = [shown.note, wait?.note].filter(Boolean).join('. ');
  return wait ? { ...shown, name: shown.name || wait.name, note } : shown;
}
