import { HOUR_MS } from '../../../common/utcTime';
import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import { contentLanguage } from '../../core/i18n/language';
import type { TextLookup } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import type { PlannedWait } from './computedPassage';
import { withFullNote } from './positionDoubt';
import { waiting as texts } from './routeTexts';
import type { UserRoute, UserWaypoint } from './userRoute';

/**
 * Waypoint name like "WAIT 18h", short because plotters show 13 characters. Hours are rounded up, so that the boat
 * doesn't leave too early.
 */
export const waitName = (hours: number, t: TextLookup) =>
  t(texts.name, { hours: Math.ceil(Math.round(hours * 60) / 60) });

const hoursOf = ({ fromMs, untilMs }: PlannedWait) => (untilMs - fromMs) / HOUR_MS;

function waitNote(wait: PlannedWait, t: TextLookup) {
  const language = contentLanguage();
  return t(wait.isForStream ? texts.hereForStream : texts.hereForWeather, {
    time: formatDaysHoursMinutes(hoursOf(wait)),
    begin: dayAndClockText(wait.fromMs, language),
    end: dayAndClockText(wait.untilMs, language),
  });
}

/**
 * A waypoint as lists, files and links tell it: with the doubt about its position, and where the boat has to wait there. The waits are
 * right for one departure only. Of any other, the views of the passage tell them.
 */
export function shownWaypoint(
  { computedPassage, plan }: Pick<UserRoute, 'computedPassage' | 'plan'>,
  waypoint: UserWaypoint,
  t: TextLookup,
) {
  const { waits = [], departureMs } = computedPassage ?? {};
  const wait =
    departureMs === plan?.departureMs && waits.find(({ waypointId }) => waypointId === waypoint.id);
  const shown = withFullNote(waypoint, t);
  if (!wait) return shown;
  return {
    ...shown,
    name: shown.name || waitName(hoursOf(wait), t),
    note: [shown.note, waitNote(wait, t)].filter(Boolean).join('. '),
  };
}
