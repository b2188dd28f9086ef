import { directionOf, normalizeAngle360 } from '../../../common/angles';
import { destinationPoint, type LatLng } from '../../../common/sphere';

export const SEARCH_PATTERNS = ['expandingSquare', 'sectorSearch', 'parallelTrack'] as const;
export type SearchPatternType = (typeof SEARCH_PATTERNS)[number];

/** What the sailor has chosen for the search. */
export interface SearchPatternConfig {
  type: SearchPatternType;
  trackSpacingM: number;
  initialHeadingDeg: number;
  /** For `parallelTrack` the number of tracks. The way to the first and the short legs between them aren't counted. */
  legs: number;
}

/** The end of a leg, with the leg's heading. */
export interface SearchPatternPoint extends LatLng {
  /** From 0. */
  legIndex: number;
  headingDeg: number;
  /** Distance sailed from the datum, the position where the search begins, up to this point. */
  cumulativeM: number;
}

export const TRACK_SPACING_M = { min: 50, max: 2000, initial: 200, step: 50 };
export const LEGS = { min: 4, max: 60, initial: 12, step: 1 };

type Bounds = typeof LEGS;

/** Parses a typed number and keeps it within its bounds. An empty field, or 0, gives the default. */
export const bounded = (typed: number | string, { min, max, initial }: Bounds) =>
  Math.max(min, Math.min(max, Number(typed) || initial));

/** The ends of the legs in sailing order. The first leg begins at the datum, which isn't among them. */
export function searchPatternWaypoints(datum: LatLng, config: SearchPatternConfig): SearchPatternPoint[] {
  const trackSpacingM = bounded(config.trackSpacingM, TRACK_SPACING_M);
  const legs = Math.round(bounded(config.legs, LEGS));
  return endsOfLegs(datum, PATTERN_LEGS[config.type]({ ...config, trackSpacingM, legs }));
}

interface Leg {
  headingDeg: number;
  lengthM: number;
  /** The leg ends exactly at the datum, without rounding errors. */
  isReturn?: boolean;
}

const PATTERN_LEGS: Record<SearchPatternType, (config: SearchPatternConfig) => Leg[]> = {
  /** All turns are to starboard. After every second leg the legs become a track spacing longer. */
  expandingSquare: ({ trackSpacingM, initialHeadingDeg, legs }) =>
    Array.from({ length: legs }, (_, k) => ({
      headingDeg: initialHeadingDeg + 90 * (k % 4),
      lengthM: trackSpacingM * (Math.floor(k / 2) + 1),
    })),

  /** Up to three triangles that begin and end at the datum. All turns are to port. */
  sectorSearch: ({ trackSpacingM, initialHeadingDeg, legs }) =>
    Array.from({ length: Math.min(legs, 9) }, (_, k) => {
      const outbound = initialHeadingDeg + 120 * Math.floor(k / 3);
      const turn = [0, 240, 120][k % 3] ?? 0;
      return { headingDeg: outbound + turn, lengthM: 3 * trackSpacingM, isReturn: k % 3 === 2 };
    }),

  /**
   * There and back on parallel tracks, in an area with the datum in its middle. The first leg leads to the area's corner. Seen
   * along the first track, each lies to the right of the previous one. After each track follows a short leg to the next one.
   */
  parallelTrack: ({ trackSpacingM, initialHeadingDeg, legs }) => {
    const trackM = 10 * trackSpacingM;
    const [asternM, toPortM] = [trackM / 2, ((legs - 1) * trackSpacingM) / 2];
    const toCorner = {
      headingDeg: normalizeAngle360(initialHeadingDeg + directionOf(-toPortM, -asternM)),
      lengthM: Math.hypot(asternM, toPortM),
    };
    const tracks = Array.from({ length: legs }, (_, k) => [
      { headingDeg: initialHeadingDeg + 180 * (k % 2), lengthM: trackM },
      { headingDeg: initialHeadingDeg + 90, lengthM: trackSpacingM },
    ]);
    return [toCorner, ...tracks.flat()];
  },
};

function endsOfLegs(datum: LatLng, legs: readonly Leg[]): SearchPatternPoint[] {
  let position = datum;
  let cumulativeM = 0;
  return legs.map(({ headingDeg, lengthM, isReturn }, legIndex) => {
    position = isReturn ? datum : destinationPoint(position.lat, position.lng, headingDeg, lengthM);
    cumulativeM += lengthM;
    return { lat: position.lat, lng: position.lng, legIndex, headingDeg: headingDeg % 360, cumulativeM };
  });
}
