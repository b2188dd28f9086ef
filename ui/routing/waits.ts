import type { LatLng } from '../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import { type RoutedRoute, trackOf, type Wait } from './isochroneResult';

type TimedPosition = LatLng & { time: number };

/**
 * Minimum duration of a wait. Needed because a track can have two points for one moment: where a step of the search
 * ends exactly at a headland that the boat rounds, one point is for the headland and one for the next step.
 */
const MIN_STOP_MS = 60_000;

/** Whether the boat stays where she is from one point of her track to the next. */
export const liesStill = (from: TimedPosition | undefined, to: TimedPosition | undefined) =>
  from !== undefined &&
  to !== undefined &&
  from.lat === to.lat &&
  from.lng === to.lng &&
  to.time - from.time > MIN_STOP_MS;

/** The waits of a route, in chronological order. */
export function waitsOf(route: RoutedRoute): readonly Wait[] {
  if (route.waits) return route.waits;
  const track = trackOf(route);
  const waits: Wait[] = [];
  for (const [i, to] of track.entries()) {
    const from = track[i - 1];
    if (!from || !liesStill(from, to)) continue;
    // A boat that can't stem a tidal stream anchors, and her track keeps the speed through the water at which she tried. In a
    // wait for better weather that speed is 0.
    const isForStream = from.boatSpeed > 0;
    const before = liesStill(track[i - 2], from) ? waits.pop() : undefined;
    const begin = before?.time ?? from.time;
    waits.push({
      lat: to.lat,
      lng: to.lng,
      time: begin,
      endMs: to.time,
      hours: (to.time - begin) / HOUR_MS,
      isForStream: isForStream && before?.isForStream !== false,
    });
  }
  return waits;
}

/** Total duration of a route's waits. */
export const hoursWaited = (route: RoutedRoute) => waitsOf(route).reduce((sum, { hours }) => sum + hours, 0);

/** Longest wait for better weather soon after leaving that is no reason to leave later. */
const SHORT_WAIT_HOURS = 3;

/** Hours for which a boat that has just left waits for better weather, if she would do better to wait in harbour; else 0. */
export function hoursToLeaveLater(route: RoutedRoute, departureMs: number): number {
  const soon = waitsOf(route).filter(({ time, isForStream }) => !isForStream && time < departureMs + DAY_MS);
  const hours = soon.reduce((sum, wait) => sum + wait.hours, 0);
  return hours > SHORT_WAIT_HOURS ? hours : 0;
}
