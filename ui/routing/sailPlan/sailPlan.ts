import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { formatLatLng2 } from '../../core/i18n/format';
import type { Text, TextLookup } from '../../core/i18n/texts';
import type { RoutePoint } from '../isochroneResult';
import { sailPlan as texts } from '../texts';
import { liesStill } from '../waits';

export type PointOfSail =
  'running' | 'broad_reach' | 'beam_reach' | 'close_reach' | 'close_hauled' | 'motoring' | 'waiting';

/** A set of sails, and the point of sail that it is for. */
export interface SailRecommendation {
  /** `trinquette` is the staysail. `staysail` and `storm_jib` are both storm jibs, the second for more wind. */
  headsail: 'genoa' | 'spinnaker' | 'gennaker' | 'solent' | 'trinquette' | 'staysail' | 'storm_jib';
  /** Number of reefs in the mainsail. */
  reef: number;
  pointOfSail: PointOfSail;
  /** In French except "Motor", because stored results contain it. `sailsText` translates it. */
  label: string;
  color: string;
}

const ENGLISH: Readonly<Record<string, string>> = {
  GV: 'main',
  Génois: 'Genoa',
  Spi: 'Spinnaker',
  'Trinq.': 'Staysail',
  Tourmentin: 'Storm jib',
  Ris: 'reef',
  Attente: 'Wait',
};

/** Translates a label such as "Génois + Ris 1": in English it is "Genoa + reef 1". */
export const sailsText = (label: string): Text => [
  label.replace(/[\p{L}.]+/gu, (word) => ENGLISH[word] ?? word),
  label === MOTOR.label ? 'Moteur' : label,
];

/** A part of the passage under one set of sails. */
export interface SailSegment {
  /** Index of its first point. */
  startIndex: number;
  /** Index of its last point, at which the next leg begins. */
  endIndex: number;
  sail: SailRecommendation;
  avgTws: number;
  /** 0 to 180 degrees. */
  avgTwa: number;
  durationHours: number;
  distanceNm: number;
}

/** "Beam reach 92°", or the position if the boat waits. */
export function courseText(leg: SailSegment, points: readonly RoutePoint[], t: TextLookup): string {
  const { pointOfSail } = leg.sail;
  const start = points[leg.startIndex];
  if (pointOfSail !== 'waiting' || !start) return `${t(texts[pointOfSail])} ${leg.avgTwa.toFixed(0)}°`;
  return formatLatLng2(start.lat, start.lng);
}

const MOTORING_BELOW_KN = 6;
/** Sails that would be set for a shorter time are left out of the plan. */
const SAIL_CHANGE_HOLD_MS = 15 * 60_000;
/** For a passage with at most this many points, all sail changes are listed. */
const SHORT_POINTS = 8;

/** The point of sail for a true wind angle. */
export function pointOfSail(twa: number, motoring: boolean): PointOfSail {
  if (motoring) return 'motoring';
  const angle = Math.abs(twa);
  if (angle >= 150) return 'running';
  if (angle >= 120) return 'broad_reach';
  if (angle >= 75) return 'beam_reach';
  return angle >= 45 ? 'close_reach' : 'close_hauled';
}

type Sails = Omit<SailRecommendation, 'pointOfSail'>;
const sails = (headsail: Sails['headsail'], reef: number, label: string, color: string): Sails => ({
  headsail,
  reef,
  label,
  color,
});

const MOTOR = sails('genoa', 0, 'Motor', '#60a5fa');
/** During a wait no sails are recommended: whether the boat heaves to or anchors is the skipper's decision. */
const WAIT: SailRecommendation = { ...sails('genoa', 0, 'Attente', '#ffa947'), pointOfSail: 'waiting' };
const GENOA = sails('genoa', 0, 'Génois + GV', '#34d399');
const SOLENT = sails('solent', 0, 'Solent + GV', '#34d399');
const STRONG: readonly Sails[] = [
  sails('trinquette', 2, 'Trinq. + Ris 2', '#f97316'),
  sails('staysail', 3, 'Tourmentin + Ris 3', '#ef4444'),
  sails('storm_jib', 3, 'Tourmentin + Ris 3', '#dc2626'),
];
/** Upper ends of the wind bands for the lists below, in knots. The last band has no upper end. */
const BANDS_KN = [12, 18, 25, 32, 40];
const DOWNWIND: readonly Sails[] = [
  sails('spinnaker', 0, 'Spi + GV', '#c084fc'),
  sails('gennaker', 0, 'Gennaker + GV', '#a78bfa'),
  sails('genoa', 1, 'Génois + Ris 1', '#fbbf24'),
  ...STRONG,
];
const REACHING: readonly Sails[] = [GENOA, GENOA, sails('solent', 1, 'Solent + Ris 1', '#fbbf24'), ...STRONG];
const UPWIND: readonly Sails[] = [
  SOLENT,
  SOLENT,
  sails('trinquette', 1, 'Trinq. + Ris 1', '#fbbf24'),
  ...STRONG,
];
const SAILS: Record<Exclude<PointOfSail, 'motoring' | 'waiting'>, readonly Sails[]> = {
  running: DOWNWIND,
  broad_reach: DOWNWIND,
  beam_reach: REACHING,
  close_reach: REACHING,
  close_hauled: UPWIND,
};

/** The sails for a wind speed and angle. */
export function recommendSail(tws: number, twa: number, motoring: boolean): SailRecommendation {
  if (motoring || tws < MOTORING_BELOW_KN) return { ...MOTOR, pointOfSail: 'motoring' };
  const course = pointOfSail(twa, false) as keyof typeof SAILS;
  const band = BANDS_KN.findIndex((end) => tws < end); // -1 in the strongest wind: `at` returns the last sails
  return { ...(SAILS[course].at(band) as Sails), pointOfSail: course };
}

const isSameSail = (a: SailRecommendation | undefined, b: SailRecommendation | undefined) =>
  a?.headsail === b?.headsail && a?.reef === b?.reef && a?.label === b?.label;

/** Summarises a leg. Its sails are those for the mean wind, but with no fewer reefs than at its beginning. */
function summarizeSailSegment(
  points: readonly RoutePoint[],
  [startIndex, endIndex]: readonly [number, number],
  advisedSail: SailRecommendation | undefined,
): SailSegment {
  const sailed = points.slice(startIndex, endIndex);
  const winds = sailed.flatMap(({ tws }) => tws ?? []);
  const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
  const [avgTws, avgTwa] = [mean(winds), mean(sailed.map(({ twa }) => Math.abs(twa)))];
  const [start, end] = [points[startIndex], points[endIndex]] as [RoutePoint, RoutePoint];
  const forMean =
    advisedSail === WAIT ? WAIT : recommendSail(avgTws, avgTwa, advisedSail?.pointOfSail === 'motoring');
  return {
    startIndex,
    endIndex,
    sail: advisedSail && advisedSail.reef > forMean.reef ? advisedSail : forMean,
    avgTws,
    avgTwa,
    durationHours: (end.time - start.time) / HOUR_MS,
    distanceNm: sailed.reduce((nm, { lat, lng }, i) => {
      const next = points[startIndex + i + 1] as RoutePoint;
      return nm + haversineNm(lat, lng, next.lat, next.lng);
    }, 0),
  };
}

/** Divides a passage into legs with the same sails. Short changes of wind don't begin a new leg. */
export function computeSailPlan(points: readonly RoutePoint[]): SailSegment[] {
  // The sails at a point hold until the next, so the last point has none.
  const advised = points.slice(0, -1).map((point, i) => {
    if (liesStill(point, points[i + 1])) return WAIT;
    return point.tws === null ? null : recommendSail(point.tws, point.twa, point.motoring);
  });
  const starts: { index: number; sail: SailRecommendation | undefined }[] = [];
  let currentSail: SailRecommendation | undefined;
  for (let i = 0; i < advised.length; ) {
    const sail = advised[i] ?? currentSail;
    let next = i + 1;
    while (next < advised.length && isSameSail(advised[next] ?? sail, sail)) next++;
    // A change of sails is listed if it lasts long enough. It lasts until the last point with the same sails, but a new
    // reef at least until the next point, which can be hours later. So a single point with more wind can add a reef, but
    // one with less wind can't shake it out.
    const isReefed = (sail?.reef ?? 0) > (currentSail?.reef ?? 0);
    const last = points[isReefed ? Math.max(i + 1, next - 1) : next - 1];
    const heldMs = (last?.time ?? 0) - (points[i]?.time ?? 0);
    const isKept =
      points.length <= SHORT_POINTS ||
      heldMs >= SAIL_CHANGE_HOLD_MS ||
      next === advised.length ||
      sail === WAIT ||
      currentSail === WAIT;
    if (starts.length === 0 || (isKept && !isSameSail(sail, currentSail))) {
      starts.push({ index: i, sail });
      currentSail = sail;
    }
    i = next;
  }
  const legsFrom = (legStarts: typeof starts) =>
    legStarts.map(({ index, sail }, i) =>
      summarizeSailSegment(points, [index, legStarts[i + 1]?.index ?? points.length - 1], sail),
    );
  // Each leg has got the sails for its mean wind, so neighbouring legs may have the same ones now: these are merged.
  const legs = legsFrom(starts);
  return legsFrom(starts.filter((_, i) => !isSameSail(legs[i]?.sail, legs[i - 1]?.sail)));
}

/** Maximum distance of the boat from the nearest point of the passage. Farther off she isn't on it. */
const SAIL_TRACKING_RADIUS_NM = 20;

/** Index of the leg that the boat is on; null if she isn't on the passage. */
export function activeSailSegmentIndex(
  boat: LatLng,
  points: readonly LatLng[],
  legs: readonly SailSegment[],
): number | null {
  const miles = points.map(({ lat, lng }) => haversineNm(boat.lat, boat.lng, lat, lng));
  const least = Math.min(...miles);
  if (least > SAIL_TRACKING_RADIUS_NM) return null;
  const nearest = miles.indexOf(least);
  const leg = legs.findIndex(({ endIndex }) => nearest < endIndex || endIndex === points.length - 1);
  return leg < 0 ? null : leg;
}
