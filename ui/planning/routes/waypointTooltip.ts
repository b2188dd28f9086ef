import { compass8 } from '../../../common/compass';
import { initialBearingDeg } from '../../../common/sphere';
import { formatLatLng, formatLetters } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import { escapeHtml } from '../../core/map/markup';
import { map as texts } from './texts';
import type { UserRoute, UserWaypoint } from './userRoute';

/** What a waypoint on the chart says under the pointer, as markup. */
export function waypointTooltip({ color, name, waypoints }: UserRoute, i: number, t: TextLookup): string {
  const { lat, lng } = waypoints[i] as UserWaypoint;
  const next = waypoints[i + 1];
  const course = next && Math.round(initialBearingDeg(lat, lng, next.lat, next.lng)) % 360;
  return [
    `<b style="--scale: ${color}" class="scaled">${escapeHtml(name)} – WPT ${i + 1}</b>`,
    formatLatLng(lat, lng, 4),
    course === undefined
      ? t(texts.finalWaypoint)
      : `${t(texts.headingTo)} <b>${course}°</b> (${formatLetters(compass8(course))} → WPT ${i + 2})`,
  ].join('<br>');
}
