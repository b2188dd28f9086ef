import { compass8 } from '../../../common/compass';
import { legCourseDeg } from '../../../common/sphere';
import { formatLatLng, formatLetters } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import { escapeHtml } from '../../core/map/markup';
import type { DrawnRoute } from './routeLines';
import { map as texts } from './routeTexts';
import { shownWaypoint } from './shownWaypoint';
import { routeName, type UserWaypoint } from './userRoute';

/** The HTML of a waypoint's tooltip: route and number, position, note, and the course to the next waypoint. */
export function waypointTooltip(
  { route, safeLegs }: Pick<DrawnRoute, 'route' | 'safeLegs'>,
  index: number,
  t: TextLookup,
): string {
  const { color, waypoints } = route;
  const waypoint = waypoints[index] as UserWaypoint;
  // The first part of the way round land, if the leg is led round it.
  const [from = waypoint, to = waypoints[index + 1]] = safeLegs[index]?.points ?? [];
  const { note } = shownWaypoint(route, waypoint, t);
  const course = to && Math.round(legCourseDeg(from, to)) % 360;
  return [
    `<b style="--scale: ${color}" class="scaled">${escapeHtml(routeName(route))} – WPT ${index + 1}</b>`,
    formatLatLng(waypoint.lat, waypoint.lng, 4),
    ...(note ? [`<b>${escapeHtml(note)}</b>`] : []),
    course === undefined
      ? t(texts.finalWaypoint)
      : `${t(texts.headingTo)} <b>${course}°</b> (${formatLetters(compass8(course))} → WPT ${index + 2})`,
  ].join('<br>');
}
