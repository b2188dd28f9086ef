import { angleBetween, normalizeAngle360, RAD } from '../../../common/angles';
import type { SeamarkRecord } from '../../../common/encObjects';
import { haversineNm, initialBearingDeg, type LatLng, longitudeDifference } from '../../../common/sphere';
import { attachLights, isShining, type Seamark } from '../../charts/objects/seamark';
import { formatNumber } from '../../core/i18n/format';

/** A mark ("amer" in French) whose bearing helps to find the way in. */
export interface CoastalAmer extends LatLng {
  id: string;
  kind: 'light' | 'landmark' | 'beacon' | 'buoy';
  /** Empty when the chart gives none. */
  name: string;
  isLight: boolean;
  nominalRangeNm: number | null;
  mark: Seamark;
  /** True bearing of the mark from the target, which is the place that the sailor has chosen. */
  bearingFromTarget: number;
  distanceNm: number;
}

/** Two marks in line as seen from the target. It is no leading line: the depth on it is unknown. */
export interface CoastalTransit {
  id: string;
  front: CoastalAmer;
  /** The mark farther from the target. */
  rear: CoastalAmer;
  /** True bearing from front to rear. */
  bearingTrue: number;
  lengthNm: number;
  /** How far the marks are from being exactly in line, in degrees. */
  alignmentError: number;
  bothLights: boolean;
}

export interface CoastalApproachPlan {
  /** Marks to take a bearing of, best first. */
  amers: CoastalAmer[];
  transits: CoastalTransit[];
}

const MAX_AMERS = 24;
const TRANSIT_MAX_ERROR_DEG = 2.5;
const TRANSIT_MIN_LENGTH_NM = 0.1;
const TRANSIT_MAX_COUNT = 8;

/** "005.0° T" */
export const formatTrueBearing = (degrees: number) =>
  `${formatNumber(normalizeAngle360(Math.round(degrees * 10) / 10), 1).padStart(5, '0')}° T`;

const kindOf = ({ type }: SeamarkRecord) => type.replace(/_.*$/, '') as CoastalAmer['kind'];

function amerOf(mark: Seamark, target: LatLng): CoastalAmer {
  const lights = mark.lights.filter(isShining);
  const ranges = lights.flatMap(({ valnmr }) => valnmr ?? []);
  return {
    id: mark.id,
    kind: kindOf(mark),
    name: mark.name?.trim() ?? '',
    mark,
    lat: mark.lat,
    lng: mark.lon,
    isLight: lights.length > 0 || (mark.type === 'light' && mark.lights.length === 0),
    nominalRangeNm: ranges.length > 0 ? Math.max(...ranges) : null,
    bearingFromTarget: initialBearingDeg(target.lat, target.lng, mark.lat, mark.lon),
    distanceNm: haversineNm(target.lat, target.lng, mark.lat, mark.lon),
  };
}

const KIND_SCORES = { light: 0, landmark: 2, beacon: 1.5, buoy: 0 };

/** Rates how useful a mark is: best are marks that are easy to see, and neither far from the target nor right beside it. */
const scoreOf = ({ kind, isLight, nominalRangeNm, distanceNm }: CoastalAmer) =>
  (isLight ? 3 : 0) +
  KIND_SCORES[kind] +
  Math.min(2, (nominalRangeNm ?? 0) / 10) -
  0.15 * Math.abs(distanceNm - 1.5);

/** The best marks within the radius, without unlit buoys. */
export function selectApproachAmers(
  records: readonly SeamarkRecord[],
  target: LatLng,
  radiusNm: number,
): CoastalAmer[] {
  const latDeg = radiusNm / 60;
  const lngDeg = latDeg / Math.max(0.01, Math.cos(target.lat * RAD));
  const near = records.filter(
    ({ lat, lon }) =>
      Math.abs(lat - target.lat) <= latDeg && Math.abs(longitudeDifference(target.lng, lon)) <= lngDeg,
  );
  return attachLights(near)
    .map((mark) => amerOf(mark, target))
    .filter(({ kind, isLight, distanceNm }) => distanceNm <= radiusNm && (isLight || kind !== 'buoy'))
    .sort((a, b) => scoreOf(b) - scoreOf(a))
    .slice(0, MAX_AMERS);
}

/** The transit of two marks; null when they aren't in line, or too close together. */
function transitOf(front: CoastalAmer, rear: CoastalAmer): CoastalTransit | null {
  if (rear.distanceNm <= front.distanceNm) return null;
  const bearingTrue = initialBearingDeg(front.lat, front.lng, rear.lat, rear.lng);
  const lengthNm = haversineNm(front.lat, front.lng, rear.lat, rear.lng);
  const alignmentError = Math.max(
    angleBetween(front.bearingFromTarget, rear.bearingFromTarget),
    angleBetween(bearingTrue, front.bearingFromTarget),
  );
  if (alignmentError > TRANSIT_MAX_ERROR_DEG || lengthNm < TRANSIT_MIN_LENGTH_NM) return null;
  const id = `${front.id}:${rear.id}`;
  return {
    id,
    front,
    rear,
    bearingTrue,
    lengthNm,
    alignmentError,
    bothLights: front.isLight && rear.isLight,
  };
}

/**
 * Alignment errors within the same step count as equal. Of such transits the longer one is better, because its marks move apart
 * sooner when the boat leaves the line.
 */
const ERROR_STEP_DEG = 0.3;
const errorStep = ({ alignmentError }: CoastalTransit) => Math.round(alignmentError / ERROR_STEP_DEG);

/** Pairs of marks that are in line, the best first, at most `TRANSIT_MAX_COUNT`. */
export const findTransits = (amers: readonly CoastalAmer[]): CoastalTransit[] =>
  amers
    .flatMap((front) => amers.flatMap((rear) => transitOf(front, rear) ?? []))
    .sort(
      (a, b) =>
        Number(b.bothLights) - Number(a.bothLights) || errorStep(a) - errorStep(b) || b.lengthNm - a.lengthNm,
    )
    .slice(0, TRANSIT_MAX_COUNT);

/** The marks of the sailor's charts around a place, with their bearings, and which of them are in line. */
export function planCoastalApproach(
  records: readonly SeamarkRecord[],
  target: LatLng,
  radiusNm: number,
): CoastalApproachPlan {
  const amers = selectApproachAmers(records, target, radiusNm);
  return { amers, transits: findTransits(amers) };
}
