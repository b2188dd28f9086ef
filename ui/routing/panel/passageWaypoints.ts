import type { TextLookup } from '../../core/i18n/texts';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import type { IsochroneResult } from '../isochroneResult';
import { waitsOf } from '../waits';
import { waitHereText, waitName } from '../waitText';

interface Names {
  departure: string;
  arrival: string;
  /** For the place where a passage stops short of its destination. */
  end: string;
}

/**
 * A computed passage as a route of the sailor's. One that stops short goes on straight to its real destination, so
 * that nobody takes the place where the weather ended for the harbour. Where the boat has to wait, a waypoint says so.
 */
export function passageWaypoints(
  { optimizedRoute, isPartialRoute, stops }: IsochroneResult,
  names: Names,
  now: number,
  t: TextLookup,
): UserWaypoint[] {
  const { points } = optimizedRoute;
  const waits = waitsOf(optimizedRoute);
  const destination = isPartialRoute && stops?.at(-1);
  const lastName = isPartialRoute ? names.end : names.arrival;
  const corners = points.map(({ lat, lng, time }, i) => {
    const name = i === 0 ? names.departure : i === points.length - 1 ? lastName : undefined;
    return { lat, lng, time, name, note: undefined };
  });
  const sailed = [
    ...corners.filter(({ time }) => !waits.some((wait) => time >= wait.time && time <= wait.endMs)),
    ...waits.map((wait) => ({ ...wait, name: waitName(wait, t), note: waitHereText(wait, t) })),
  ].sort((a, b) => a.time - b.time);
  const rest = destination ? [{ ...destination, name: names.arrival, note: undefined }] : [];
  return [...sailed, ...rest].map(({ lat, lng, name = '', note }, i) => ({
    id: `iso-${now}-${i}`,
    lat,
    lng,
    name: name || `WPT ${i}`,
    ...(note && { note }),
  }));
}
