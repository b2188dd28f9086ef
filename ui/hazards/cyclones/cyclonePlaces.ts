/*
 * Turns one run of the service and the crossings of a route into a single flat list of marks for
 * the chart. Each mark names a kind in `CYCLONE_KINDS`, which decides how it looks, and carries
 * the data it was made from. Cones and tracks find their cyclone by id; where none matches, the
 * mark is still made, with an empty name.
 */
import type { LatLng, LatLngPair } from '../../../common/sphere';
import type { Place } from '../../core/map/places/place';
import type { Crossing } from '../../weather/cyclones/conesOnRoute';
import type { Cyclone, CyclonePosition, CycloneRun } from '../../weather/cyclones/cyclone';
import { CYCLONE_KINDS, kindOf } from './cycloneKinds';

/** A mark of the cyclone layer, such as a position, a cone or a track. */
export interface CyclonePlace extends Place {
  /**
   * Null for coasts, and for a cone, track or crossing whose cyclone isn't in the run.
   */
  cyclone: Cyclone | null;
  position?: CyclonePosition;
  crossing?: Crossing;
}

const pairs = (path: readonly LatLng[]) => path.map(({ lat, lng }): LatLngPair => [lat, lng]);

/** All marks of the layer, the topmost first: where the route enters a cone, then the cyclones, cones, coasts and tracks. */
export function cyclonePlaces(run: CycloneRun, crossings: readonly Crossing[]): CyclonePlace[] {
  const cycloneOf = (id: string) => run.cyclones.find((candidate) => candidate.id === id) ?? null;
  // A path without points gives no mark. Otherwise its first point is also the place of the mark.
  const line = (
    id: string,
    kind: string,
    path: readonly LatLng[],
    cyclone: Cyclone | null,
  ): CyclonePlace[] =>
    path[0] ? [{ id, name: cyclone?.name ?? '', kind, cyclone, ...path[0], line: pairs(path) }] : [];
  // Ids are built from indexes, with a prefix for each sort of mark to keep them apart. Position 0
  // is the earliest one, because the positions come sorted by time, so it alone is "now" and ranks
  // above the later ones.
  return [
    ...crossings.map(
      (crossing, i): CyclonePlace => ({
        id: `crossing ${crossing.cone.cycloneId || i}`,
        name: crossing.cyclone?.name ?? '',
        kind: 'crossing',
        isDanger: true,
        rank: 4,
        cyclone: crossing.cyclone,
        crossing,
        ...crossing.entry,
      }),
    ),
    ...run.cyclones.flatMap((cyclone) =>
      cyclone.positions.map(
        (position, i): CyclonePlace => ({
          id: `${cyclone.id} ${i}`,
          name: cyclone.name,
          kind: kindOf(i === 0 ? 'now' : 'later', position.category),
          isDanger: true,
          rank: i === 0 ? 3 : 2,
          cyclone,
          position,
          lat: position.lat,
          lng: position.lng,
        }),
      ),
    ),
    ...run.cones.map((cone, i): CyclonePlace => {
      const cyclone = cycloneOf(cone.cycloneId);
      const area = cone.polygons.flat().map(pairs);
      const [lat = 0, lng = 0] = area[0]?.[0] ?? [];
      // Compared by identity: the crossings must have been worked out from the cones of this same
      // run, or no cone is shown as crossed.
      const crossing = crossings.find((candidate) => candidate.cone === cone);
      const kind = crossing ? 'crossed' : kindOf('cone', cone.category);
      return { id: `cone ${i}`, name: cyclone?.name ?? '', kind, cyclone, crossing, lat, lng, area };
    }),
    ...run.coasts.flatMap(({ code, path }, i) =>
      line(`coast ${i}`, code in CYCLONE_KINDS ? code : 'advice', path, null),
    ),
    ...run.forecastTracks.flatMap(({ cycloneId, path }, i) => {
      const cyclone = cycloneOf(cycloneId);
      // The track has no category of its own and takes that of the present position. An unknown
      // one gives "track null", which `CYCLONE_KINDS` holds too.
      return line(`track ${i}`, kindOf('track', cyclone?.positions[0]?.category ?? null), path, cyclone);
    }),
    ...run.pastTracks.flatMap(({ cycloneId, path }, i) =>
      line(`past ${i}`, 'pastTrack', path, cycloneOf(cycloneId)),
    ),
  ];
}
