import * as v from 'valibot';
import { TURNING_POINT_ID } from './computedPassage';

const EarlierRoute = v.looseObject({
  name: v.string(),
  plan: v.optional(v.looseObject({ departureMs: v.nullish(v.number()) })),
  waypoints: v.array(
    v.looseObject({
      id: v.string(),
      name: v.optional(v.string()),
      note: v.optional(v.string()),
      wait: v.optional(v.looseObject({ fromMs: v.number(), untilMs: v.number() })),
    }),
  ),
  computedForMs: v.optional(v.number()),
  goesRoundStream: v.optional(v.boolean(), false),
  computedPassage: v.optional(v.undefined()),
});

/** Matches the texts of a wait, which were stored as a waypoint's name and note. */
const WAIT_TEXT = /^(WAIT \d+h|ATTENTE \d+ h|(Wait here|Attendre ici) \d.* UTC)$/;

/**
 * Adds the record of its computed passage to a stored route of the time when the departure stood in the route's name, and waits in the
 * names and notes of waypoints. What the sailor wrote stays, and so do the texts of a wait for a tidal stream, which had no times beside them.
 */
export function withComputedPassage(stored: unknown): unknown {
  const { success, output: route } = v.safeParse(EarlierRoute, stored);
  if (!success) return stored;
  const { computedForMs, goesRoundStream, plan, waypoints } = route;
  const isComputed = waypoints.some(({ id, wait }) => wait || id.startsWith(TURNING_POINT_ID));
  if (computedForMs === undefined && !isComputed) return stored;
  const departureMs = computedForMs ?? plan?.departureMs ?? 0;
  return {
    ...route,
    name: route.name.replace(/^\S+ \d\d:\d\d · /, ''),
    waypoints: waypoints.map(({ wait, name, note, ...place }) => {
      // Marks had the number in their id as a name, which was one less than that on the chart.
      const isMade = (text = '') => (wait ? WAIT_TEXT.test(text) : text === `WPT ${place.id.split('-')[2]}`);
      return { ...place, ...(!isMade(name) && { name }), ...(!isMade(note) && { note }) };
    }),
    computedPassage: {
      departureMs,
      way: waypoints,
      isImported: computedForMs === undefined,
      goesRoundStream,
      waits: waypoints.flatMap(({ id, wait }) =>
        wait && wait.fromMs >= departureMs ? [{ ...wait, waypointId: id, isForStream: false }] : [],
      ),
    },
  };
}
