/*
 * Holds a table of ocean currents and answers two questions from it: which of them run near a
 * route in a month, and how the surface water moves at a position. The velocity comes from one
 * pass over the table, which rejects currents by latitude and month, measures the distance to the
 * axes of the rest and keeps the relatively strongest current. Towards its edge, that current
 * gives way to a drift with the wind. The order of an axis's points is the direction of flow, so
 * reversing them reverses the result.
 */
import { RAD } from '../../../common/angles';
import { type LatLng, type LatLngPair, longitudeDifference } from '../../../common/sphere';

/**
 * An axis needs at least two points, since distance and direction are calculated from its
 * segments; `currentAt` ignores a current with fewer. A point repeated in a row does no harm: the
 * segment without length gives NaN and loses the comparison of distances.
 */
export interface OceanCurrent {
  id: string;
  name: string;
  french: string;
  /** The current's axis, in the direction of the flow. */
  points: LatLngPair[];
  color: string;
  /** Typical speed in knots. */
  speed: number;
  /** The months, 1 to 12, in which it runs; absent if it runs all year. */
  months?: number[];
}

const WARM = '#f97316';
const COLD = '#38bdf8';
/** For monsoon drifts and countercurrents. */
const OTHER = '#a78bfa';

/** The major ocean currents as pilot charts show them. Drawn by hand: an axis is accurate to a degree or two. */
export const OCEAN_CURRENTS: OceanCurrent[] = [
  {
    id: 'gulf-stream',
    name: 'Gulf Stream',
    french: 'Gulf Stream',
    color: WARM,
    speed: 2.5,
    points: [
      [25, -80],
      [30, -79],
      [35, -75],
      [40, -68],
      [45, -55],
      [50, -40],
    ],
  },
  {
    id: 'north-atlantic-current',
    name: 'North Atlantic Current',
    french: 'Dérive nord-atlantique',
    color: WARM,
    speed: 1,
    points: [
      [50, -40],
      [52, -30],
      [53, -20],
      [55, -10],
      [57, 0],
    ],
  },
  {
    id: 'canary-current',
    name: 'Canary Current',
    french: 'Courant des Canaries',
    color: COLD,
    speed: 0.8,
    points: [
      [42, -12],
      [36, -14],
      [28, -16],
      [20, -18],
      [15, -20],
    ],
  },
  {
    id: 'north-equatorial-current-atl',
    name: 'N. Equatorial Current (Atlantic)',
    french: 'Courant nord-équatorial (Atlantique)',
    color: WARM,
    speed: 0.9,
    points: [
      [15, -20],
      [15, -35],
      [15, -50],
      [15, -60],
      [12, -70],
    ],
  },
  {
    id: 'equatorial-countercurrent-atl',
    name: 'Equatorial Countercurrent (Atlantic)',
    french: 'Contre-courant équatorial (Atlantique)',
    color: OTHER,
    speed: 0.5,
    points: [
      [5, -50],
      [5, -40],
      [5, -25],
      [5, -10],
      [5, 5],
    ],
  },
  {
    id: 'south-equatorial-current-atl',
    name: 'S. Equatorial Current (Atlantic)',
    french: 'Courant sud-équatorial (Atlantique)',
    color: WARM,
    speed: 0.7,
    points: [
      [-5, 10],
      [-5, -5],
      [-5, -20],
      [-5, -35],
    ],
  },
  {
    id: 'brazil-current',
    name: 'Brazil Current',
    french: 'Courant du Brésil',
    color: WARM,
    speed: 0.6,
    points: [
      [-5, -35],
      [-10, -37],
      [-20, -40],
      [-30, -45],
      [-38, -50],
    ],
  },
  {
    id: 'falkland-current',
    name: 'Falkland/Malvinas Current',
    french: 'Courant des Malouines',
    color: COLD,
    speed: 0.8,
    points: [
      [-55, -58],
      [-50, -54],
      [-45, -52],
      [-40, -50],
      [-35, -48],
    ],
  },
  {
    id: 'south-atlantic-current',
    name: 'South Atlantic Current',
    french: 'Courant sud-atlantique',
    color: COLD,
    speed: 0.5,
    points: [
      [-40, -50],
      [-40, -30],
      [-38, -10],
      [-35, 10],
      [-33, 18],
    ],
  },
  {
    id: 'benguela-current',
    name: 'Benguela Current',
    french: 'Courant de Benguela',
    color: COLD,
    speed: 0.5,
    points: [
      [-35, 18],
      [-28, 15],
      [-22, 13],
      [-15, 12],
      [-8, 10],
    ],
  },
  {
    id: 'labrador-current',
    name: 'Labrador Current',
    french: 'Courant du Labrador',
    color: COLD,
    speed: 0.8,
    points: [
      [60, -55],
      [55, -53],
      [50, -52],
      [45, -50],
      [42, -53],
      [40, -60],
    ],
  },
  {
    id: 'agulhas-current',
    name: 'Agulhas Current',
    french: 'Courant des Aiguilles',
    color: WARM,
    speed: 1.5,
    points: [
      [-22, 36],
      [-28, 33],
      [-33, 30],
      [-36, 26],
      [-38, 22],
    ],
  },
  {
    id: 'mozambique-channel',
    name: 'Mozambique Channel Current',
    french: 'Courant du Mozambique',
    color: WARM,
    speed: 0.8,
    points: [
      [-10, 43],
      [-15, 42],
      [-20, 38],
      [-25, 36],
    ],
  },
  {
    id: 'indian-south-equatorial',
    name: 'S. Equatorial Current (Indian)',
    french: 'Courant sud-équatorial (océan Indien)',
    color: WARM,
    speed: 0.7,
    points: [
      [-15, 105],
      [-15, 90],
      [-15, 75],
      [-15, 60],
      [-12, 48],
    ],
  },
  {
    id: 'west-australian-current',
    name: 'West Australian Current',
    french: 'Courant d’Australie occidentale',
    color: COLD,
    speed: 0.4,
    points: [
      [-35, 115],
      [-28, 113],
      [-22, 112],
      [-15, 112],
      [-10, 115],
    ],
  },
  {
    id: 'ne-monsoon-drift',
    name: 'NE Monsoon Drift',
    french: 'Dérive de mousson de NE',
    color: OTHER,
    speed: 0.6,
    months: [11, 12, 1, 2, 3],
    points: [
      [8, 80],
      [7, 70],
      [6, 60],
      [5, 52],
      [4, 45],
    ],
  },
  {
    id: 'sw-monsoon-drift',
    name: 'SW Monsoon Drift',
    french: 'Dérive de mousson de SO',
    color: OTHER,
    speed: 0.9,
    months: [6, 7, 8, 9],
    points: [
      [4, 45],
      [5, 58],
      [6, 68],
      [7, 78],
      [8, 88],
    ],
  },
  {
    id: 'somali-current',
    name: 'Somali Current',
    french: 'Courant de Somalie',
    color: WARM,
    speed: 3,
    months: [6, 7, 8, 9],
    points: [
      [-2, 45],
      [5, 48],
      [10, 52],
      [15, 55],
      [20, 60],
    ],
  },
  {
    id: 'antarctic-circumpolar',
    name: 'Antarctic Circumpolar Current',
    french: 'Courant circumpolaire antarctique',
    color: COLD,
    speed: 1.2,
    points: [
      [-50, -180],
      [-50, -150],
      [-50, -120],
      [-50, -90],
      [-50, -60],
      [-50, -30],
      [-50, 0],
      [-50, 30],
      [-50, 60],
      [-50, 90],
      [-50, 120],
      [-50, 150],
      [-50, 180],
    ],
  },
  {
    id: 'north-equatorial-current-pac',
    name: 'N. Equatorial Current (Pacific)',
    french: 'Courant nord-équatorial (Pacifique)',
    color: WARM,
    speed: 0.8,
    points: [
      [15, -120],
      [15, -140],
      [15, -160],
      [15, 180],
      [15, 160],
      [15, 140],
    ],
  },
  {
    id: 'equatorial-countercurrent-pac',
    name: 'Equatorial Countercurrent (Pacific)',
    french: 'Contre-courant équatorial (Pacifique)',
    color: OTHER,
    speed: 0.5,
    points: [
      [5, 140],
      [5, 160],
      [5, 180],
      [5, -160],
      [5, -140],
      [5, -120],
    ],
  },
  {
    id: 'south-equatorial-current-pac',
    name: 'S. Equatorial Current (Pacific)',
    french: 'Courant sud-équatorial (Pacifique)',
    color: WARM,
    speed: 0.7,
    points: [
      [-10, -120],
      [-10, -140],
      [-10, -160],
      [-10, 180],
      [-10, 170],
    ],
  },
  {
    id: 'kuroshio',
    name: 'Kuroshio Current',
    french: 'Kuroshio',
    color: WARM,
    speed: 2,
    points: [
      [20, 125],
      [25, 128],
      [30, 133],
      [35, 140],
      [40, 148],
      [45, 155],
    ],
  },
  {
    id: 'north-pacific-current',
    name: 'North Pacific Current',
    french: 'Courant du Pacifique nord',
    color: WARM,
    speed: 0.5,
    points: [
      [42, 155],
      [43, 170],
      [44, -175],
      [45, -160],
      [46, -145],
      [47, -130],
    ],
  },
  {
    id: 'alaska-current',
    name: 'Alaska Current',
    french: 'Courant d’Alaska',
    color: WARM,
    speed: 0.5,
    points: [
      [47, -130],
      [52, -138],
      [55, -148],
      [57, -155],
      [58, -165],
    ],
  },
  {
    id: 'oyashio-current',
    name: 'Oyashio Current',
    french: 'Oyashio',
    color: COLD,
    speed: 0.5,
    points: [
      [55, 160],
      [50, 155],
      [45, 148],
      [42, 145],
      [38, 143],
    ],
  },
  {
    id: 'california-current',
    name: 'California Current',
    french: 'Courant de Californie',
    color: COLD,
    speed: 0.5,
    points: [
      [50, -130],
      [45, -128],
      [38, -124],
      [30, -120],
      [22, -116],
    ],
  },
  {
    id: 'east-australian-current',
    name: 'East Australian Current',
    french: 'Courant d’Australie orientale',
    color: WARM,
    speed: 1.8,
    points: [
      [-15, 147],
      [-20, 153],
      [-25, 154],
      [-30, 154],
      [-35, 152],
      [-40, 150],
    ],
  },
  {
    id: 'humboldt-current',
    name: 'Humboldt/Peru Current',
    french: 'Courant de Humboldt',
    color: COLD,
    speed: 0.8,
    points: [
      [-40, -76],
      [-35, -74],
      [-25, -72],
      [-15, -77],
      [-5, -82],
      [0, -85],
    ],
  },
];

/**
 * Expects a month from 1 to 12. The list is searched for the number itself, so a season over the
 * new year is written out, as 11, 12, 1, 2, 3, and not as a start and an end.
 */
export function isCurrentActive({ months }: OceanCurrent, month: number): boolean {
  // Only an absent list falls through to true; `||` instead of `??` would also turn the false of a
  // month outside the season into true.
  return months?.includes(month) ?? true;
}

/** Greatest difference in latitude and in longitude between a route's waypoint and a current that counts as near. */
const NEAR_DEG = 5;

/** The ocean currents near a route's waypoints in a month. */
export const nearbyOceanCurrents = (waypoints: readonly LatLng[], month: number): OceanCurrent[] =>
  OCEAN_CURRENTS.filter(
    (current) =>
      isCurrentActive(current, month) &&
      current.points.some(([lat, lng]) =>
        waypoints.some(
          (place) =>
            Math.abs(place.lat - lat) < NEAR_DEG && Math.abs(longitudeDifference(place.lng, lng)) < NEAR_DEG,
        ),
      ),
  );

/** The velocity of water or wind. */
export interface Velocity {
  /**
   * Positive towards the east. This is where the water or the wind goes, not where it comes from:
   * a west wind has a positive value.
   */
  eastKn: number;
  northKn: number;
}

/**
 * Holds for a degree of latitude, but for a degree of longitude only on the equator, hence the
 * cosine in `nearestOnAxis`.
 */
const NM_PER_DEGREE = 60;
/** Half the width of a fast stream along a coast. */
const STREAM_REACH_NM = 90;
/** Half the width of a slow drift across an ocean. */
const DRIFT_REACH_NM = 300;
/** Speed from which a current counts as a fast stream. */
const STREAM_FROM_KN = 1.5;
/** The wind moves the surface at about 2 % of its own speed. */
const WIND_SHARE = 0.02;

/** Each current with the latitudes that it reaches, so that `currentAt` can skip most of them quickly. */
const CURRENTS_WITH_REACH = OCEAN_CURRENTS.map((current) => {
  // The limit itself counts as fast: the Agulhas Current with exactly 1.5 kn reaches 90 miles, the
  // Brazil Current with 0.6 kn reaches 300.
  const reachNm = current.speed >= STREAM_FROM_KN ? STREAM_REACH_NM : DRIFT_REACH_NM;
  const lats = current.points.map(([lat]) => lat);
  // In degrees of latitude: 90 / 60 = 1.5° for a stream, 300 / 60 = 5° for a drift.
  const margin = reachNm / NM_PER_DEGREE;
  // The Gulf Stream's axis runs from 25° to 50°, so its band is 23.5° to 51.5°. Outside the band
  // the difference in latitude alone exceeds the reach, so skipping there can't change the result.
  // Longitude has no such band, as a plain minimum and maximum would be wrong for an axis across
  // 180°.
  return { current, reachNm, south: Math.min(...lats) - margin, north: Math.max(...lats) + margin };
});

/**
 * Estimates the surface current at a position in a month: an ocean current, which weakens away from its axis, and the drift caused
 * by the mean wind.
 */
export function currentAt(lat: number, lng: number, month: number, wind: Velocity): Velocity {
  /** 1 on the axis, 0 at the edge of the current. */
  let strength = 0;
  // Stays zero if no current reaches the position; the result is then the wind drift alone, also
  // for a latitude of NaN.
  let drift: Velocity = { eastKn: 0, northKn: 0 };
  for (const { current, reachNm, south, north } of CURRENTS_WITH_REACH) {
    if (lat < south || lat > north || !isCurrentActive(current, month)) continue;
    const axis = nearestOnAxis(current.points, lat, lng);
    // Falls in a straight line with the distance: 45 miles from the Gulf Stream's axis it is 1 -
    // 45 / 90 = 0.5. Beyond the reach it is negative.
    const strengthHere = 1 - axis.distanceNm / reachNm;
    // As `strength` starts at 0, this also drops currents that don't reach the position. Currents
    // aren't added up: the one with the greatest share wins, even if another is faster, and of two
    // equal ones the first in the table stays.
    if (strengthHere <= strength) continue;
    strength = strengthHere;
    // Full speed as on the axis; the weakening by `strength` is applied once, in the returned
    // value.
    drift = { eastKn: current.speed * axis.east, northKn: current.speed * axis.north };
  }
  // The wind's share grows as the current weakens, so the velocity doesn't jump where a current
  // ends in open water. Halfway out, a wind of 20 kn adds 0.02 × 0.5 × 20 = 0.2 kn; on the axis it
  // adds nothing.
  const windShare = WIND_SHARE * (1 - strength);
  return {
    eastKn: strength * drift.eastKn + windShare * wind.eastKn,
    northKn: strength * drift.northKn + windShare * wind.northKn,
  };
}

/**
 * Returns the distance from a position to an axis, and the axis's direction at the nearest point as a unit vector. Calculates on a
 * plane that touches the Earth at the position.
 */
function nearestOnAxis(points: readonly LatLngPair[], lat: number, lng: number) {
  // A degree of longitude shrinks with the latitude, to 30 miles at 60°. The position's own
  // latitude serves for the whole axis, so distances are most accurate near the position, where
  // the reach decides.
  const perDegreeEast = NM_PER_DEGREE * Math.cos(lat * RAD);
  let nearest = { distanceNm: Number.POSITIVE_INFINITY, east: 0, north: 0 };
  for (let i = 1; i < points.length; i++) {
    const [fromLat, fromLng] = points[i - 1] as LatLngPair;
    const [toLat, toLng] = points[i] as LatLngPair;
    // The segment's start as seen from the position, which is the origin of the plane.
    // `longitudeDifference` takes the short way round, so that a segment across 180° isn't drawn
    // around the globe.
    const x = longitudeDifference(lng, fromLng) * perDegreeEast;
    const y = (fromLat - lat) * NM_PER_DEGREE;
    const dx = longitudeDifference(fromLng, toLng) * perDegreeEast;
    const dy = (toLat - fromLat) * NM_PER_DEGREE;
    const length = Math.hypot(dx, dy);
    // Share of the segment at which it comes closest to the origin, by projection. Halfway between
    // [25, -80] and [30, -79], x and y are -26.6 and -150, dx and dy are 53.2 and 300, which gives
    // 0.5. Without the limits 0 and 1, a current would flow on along the extended line beyond the
    // ends of its axis.
    const along = Math.min(1, Math.max(0, -(x * dx + y * dy) / (length * length)));
    const distanceNm = Math.hypot(x + along * dx, y + along * dy);
    // Dividing by the length gives the unit vector that `currentAt` multiplies by the speed. At
    // equal distances the earlier segment keeps its direction.
    if (distanceNm < nearest.distanceNm) nearest = { distanceNm, east: dx / length, north: dy / length };
  }
  return nearest;
}
