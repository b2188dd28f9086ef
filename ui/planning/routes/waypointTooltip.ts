import { compass8 } from '../../../common/compass';
import { initialBearingDeg, type LatLng, placeOnLeg } from '../../../common/sphere';
import { formatLatLng, formatLetters } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import { escapeHtml } from '../../core/map/markup';
import type { DrawnRoute } from './routeLines';
import { map as texts } from './routeTexts';
import type { UserWaypoint } from './userRoute';

/**
 * The true course at the start of a leg, along its line on the chart. On an ocean, the great-circle course differs by up to
 * 20°.
 */
function initialCourse(from: LatLng, to: LatLng): number {
  const { lat, lng } = placeOnLeg(from, to, 0.001);
  return Math.round(initialBearingDeg(from.lat, from.lng, lat, lng)) % 360;
}

/** The HTML of a waypoint's tooltip: route and number, position, note, and the course to the next waypoint. */
export function waypointTooltip(
  { route: { color, name, waypoints }, safeLegs }: Pick<DrawnRoute, 'route' | 'safeLegs'>,
  index: number,
  t: TextLookup,
): string {
  const waypoint = waypoints[index] as UserWaypoint;
  // The first part of the way round land, if the leg is led round it.
  const [from = waypoint, to = waypoints[index + 1]] = safeLegs[index]?.points ?? [];
  const course = to && initialCourse(from, to);
  return [
    `<b style="--scale: ${color}" class="scaled">${escapeHtml(name)} – WPT ${index + 1}</b>`,
    formatLatLng(waypoint.lat, waypoint.lng, 4),
    ...(waypoint.note ? [`<b>${escapeHtml(waypoint.note)}</b>`] : []),
    course === undefined
      ? t(texts.finalWaypoint)
      : `${t(texts.headingTo)} <b>${course}°</b> (${formatLetters(compass8(course))} → WPT ${index + 2})`,
  ].join('<br>');
}
