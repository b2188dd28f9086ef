import { compass8 } from '../../../common/compass';
import { initialBearingDeg, type LatLng, placeOnLeg } from '../../../common/sphere';
import { formatLatLng, formatLetters } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import { escapeHtml } from '../../core/map/markup';
import type { DrawnRoute } from './routeLines';
import { map as texts } from './routeTexts';
import type { UserWaypoint } from './userRoute';

/** The true course at the start of a leg as it is drawn: that of a great circle is up to 20 degrees off on an ocean. */
function courseOfLeg(from: LatLng, to: LatLng): number {
  const { lat, lng } = placeOnLeg(from, to, 0.001);
  return Math.round(initialBearingDeg(from.lat, from.lng, lat, lng)) % 360;
}

/** What a waypoint on the chart says under the pointer, as markup. */
export function waypointTooltip(
  { route: { color, name, waypoints }, safeLegs }: Pick<DrawnRoute, 'route' | 'safeLegs'>,
  i: number,
  t: TextLookup,
): string {
  const waypoint = waypoints[i] as UserWaypoint;
  const [from = waypoint, to = waypoints[i + 1]] = safeLegs[i]?.points ?? [];
  const course = to && courseOfLeg(from, to);
  return [
    `<b style="--scale: ${color}" class="scaled">${escapeHtml(name)} – WPT ${i + 1}</b>`,
    formatLatLng(waypoint.lat, waypoint.lng, 4),
    ...(waypoint.note ? [`<b>${escapeHtml(waypoint.note)}</b>`] : []),
    course === undefined
      ? t(texts.finalWaypoint)
      : `${t(texts.headingTo)} <b>${course}°</b> (${formatLetters(compass8(course))} → WPT ${i + 2})`,
  ].join('<br>');
}
