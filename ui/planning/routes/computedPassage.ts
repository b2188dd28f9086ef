import * as v from 'valibot';
import type { LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { isReversed } from './alongRoute';

/** Ids of waypoints that are only turning points of a computed passage begin with this. Other weather makes others. */
export const TURNING_POINT_ID = 'iso-';

const Place = v.object({ lat: v.number(), lng: v.number() });

/** Epoch milliseconds. Times beyond are those of a damaged or hostile file or link, and would stop the program. */
export const PassageTime = v.pipe(v.number(), v.minValue(0), v.maxValue(Date.UTC(2100, 0)));

/** No forecast lasts longer. */
const MAX_WAIT_MS = 60 * DAY_MS;

/** A wait of the boat at a waypoint. */
const PlannedWait = v.pipe(
  v.object({
    waypointId: v.string(),
    fromMs: PassageTime,
    untilMs: PassageTime,
    /** Whether she waits for a foul tidal stream to turn, which holds her up by itself, and not for bad weather to pass. */
    isForStream: v.boolean(),
  }),
  v.check(({ fromMs, untilMs }) => untilMs - fromMs <= MAX_WAIT_MS),
);
export type PlannedWait = v.InferOutput<typeof PlannedWait>;

/**
 * The computed passage that a route was made from, as by "Leave then". The date in the route's name and the names and notes of waits
 * are made from it when they are shown or exported (`routeName`, `shownWaypoint`), and never read back.
 */
export const ComputedPassage = v.object({
  /** The departure that it was computed for. The sailor may have planned another one since (`plan`). */
  departureMs: PassageTime,
  /** The route has the computed way as long as its waypoints are these (`hasComputedWay`). */
  way: v.array(Place),
  /** The sailor imported it: its name stays without a date, and no other departure replaces it. */
  isImported: v.boolean(),
  /** The way goes round a known tidal stream, through water without predictions. */
  goesRoundStream: v.boolean(),
  waits: v.array(PlannedWait),
});
export type ComputedPassage = v.InferOutput<typeof ComputedPassage>;

interface Route {
  waypoints: readonly LatLng[];
  computedPassage?: ComputedPassage | undefined;
}

/** Whether a route still has the way that was computed for it: the sailor hasn't changed its waypoints. */
export const hasComputedWay = ({ computedPassage, waypoints }: Route): boolean =>
  waypoints.length === computedPassage?.way.length &&
  waypoints.every(
    ({ lat, lng }, i) => lat === computedPassage.way[i]?.lat && lng === computedPassage.way[i]?.lng,
  );

/** Whether its way goes round a known tidal stream, through water without predictions. */
export const leadsRoundStream = (route: Route | null): boolean =>
  route !== null && hasComputedWay(route) && route.computedPassage?.goesRoundStream === true;

const NO_WAITS: readonly PlannedWait[] = [];

/** Where the boat may have to wait on a route. On the way back nobody waits. */
export const waitsOn = (route: Route | null): readonly PlannedWait[] =>
  route?.computedPassage && !isReversed(route.waypoints, route.computedPassage.way)
    ? route.computedPassage.waits
    : NO_WAITS;

/** A boat that is there so much earlier than computed sails on, and is judged by the weather that she then meets. */
const MUCH_EARLIER_MS = 3 * HOUR_MS;

/** Hours that the boat waits if she arrives at this time. */
export const hoursToWait = ({ fromMs, untilMs }: PlannedWait, arrivalMs: number): number =>
  arrivalMs < fromMs - MUCH_EARLIER_MS ? 0 : Math.max(0, untilMs - arrivalMs) / HOUR_MS;
