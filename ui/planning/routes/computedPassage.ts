import * as v from 'valibot';

/** Ids of waypoints that are only turning points of a computed passage begin with this. Other weather makes others. */
export const TURNING_POINT_ID = 'iso-';

const Place = v.object({ lat: v.number(), lng: v.number() });

/** A time that the boat has to wait at a waypoint of a computed passage. */
export const PlannedWait = v.object({
  waypointId: v.string(),
  fromMs: v.number(),
  untilMs: v.number(),
  /** Whether she waits for a foul tidal stream to turn, which holds her up by itself, and not for bad weather to pass. */
  isForStream: v.boolean(),
});
export type PlannedWait = v.InferOutput<typeof PlannedWait>;

/**
 * The computed passage that a route was made from, as by "Leave then". The date in the route's name and the names and notes of waits
 * are made from it when they are shown or exported (`routeName`, `shownWaypoint`), and never read back.
 */
export const ComputedPassage = v.object({
  /** The departure that it was computed for. The sailor may have planned another one since (`plan`). */
  departureMs: v.number(),
  /** The route has the computed way as long as its waypoints are these (`hasComputedWay`). */
  way: v.array(Place),
  /** The sailor imported it: its name stays without a date, and no other departure replaces it. */
  isImported: v.boolean(),
  /** The way goes round a known tidal stream, through water without predictions. */
  goesRoundStream: v.boolean(),
  waits: v.array(PlannedWait),
});
export type ComputedPassage = v.InferOutput<typeof ComputedPassage>;
