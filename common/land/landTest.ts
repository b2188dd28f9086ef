import { RAD } from '../angles';
import { foldLongitude } from '../sphere';
import { withClosedAreas } from './closedAreas';
import { separateRings } from './joinedRings';
import { landMaskOf } from './landBlock';
import { isLandIn, type LandMask } from './landMask';
import { OVERVIEW_DEG, openLand } from './packedLand';
import { meetsShore } from './shoresNear';

/** Signature of `isLand`, for code that can run with a substitute while the land isn't loaded. */
export type LandTest = (lat: number, lng: number) => boolean;

/** The nearest land around a position. */
export interface CoastHit {
  distanceNm: number;
  /** Degrees true, from the position. */
  bearing: number;
  coastLat: number;
  coastLng: number;
}

/** The land as one thread posts it to another, 9 MB. */
export interface LandData {
  /** The coastline, as `openLand` reads it. */
  coast: Uint8Array;
  /** The outlines of all dangers, as `separateRings` reads them. */
  dangers: Float32Array;
}

/** What this thread has, with what was made of it. */
let data: LandData | null = null;
let land: LandMask | null = null;
let isLandInOverview: LandTest | null = null;
let closedWater: LandMask | null = null;

/** Sets the land of this thread. A worker gets it from the page, which posts `landData()`. */
export function adoptLand(adopted: LandData) {
  data = adopted;
  const coast = openLand(adopted.coast);
  land = landMaskOf(coast, coast.lakes);
  isLandInOverview = coast.isLandInOverview;
  closedWater = null;
}

export const isLandReady = () => land !== null;

const loaded = <T>(value: T | null): T => {
  if (value === null) throw new Error('The land is not loaded yet');
  return value;
};

/** The data of this thread, for another one. Throws until the land is loaded, as do all functions here. */
export const landData = (): LandData => loaded(data);

export const landMask = (): LandMask => loaded(land);

/**
 * The land with all else that stops a yacht: dams, low bridges, reefs and banks (`dangers.ts`). Only for finding and checking ways:
 * tides, harbours, shelter and the chart need the land as it is.
 */
export function landAndDangers(): LandMask {
  closedWater ??= withClosedAreas(landMask(), separateRings(landData().dangers));
  return closedWater;
}

export function isLand(lat: number, lng: number): boolean {
  return isLandIn(landMask(), lat, lng);
}

/**
 * The land test for drawing a view that tests places `stepDeg` apart. For steps of some miles it knows the coast only to some miles, but
 * doesn't index the shores of a whole continent first, which takes a second.
 */
export const landTestFor = (stepDeg: number): LandTest =>
  stepDeg < OVERVIEW_DEG ? isLand : loaded(isLandInOverview);

/**
 * Whether a leg starts on land or crosses any. The leg is a straight line in latitude and longitude, the short way round the
 * Earth. With `landAndDangers` as the mask, dangers count as land.
 */
export function segmentCrossesLand(
  lat1: number,
  lng1: number,
  lat2: number,
  lng2: number,
  mask = landMask(),
): boolean {
  return isLandIn(mask, lat1, lng1) || isLandIn(mask, lat2, lng2) || meetsShore(mask, lat1, lng1, lat2, lng2);
}

/** Finds the nearest land by sampling rays from a position: one every `bearingStep` degrees, a point every `stepNm` miles. */
export function nearestCoast(
  lat: number,
  lng: number,
  maxNm = 10,
  bearingStep = 10,
  stepNm = 0.25,
): CoastHit | null {
  let hit: CoastHit | null = null;
  for (let bearing = 0; bearing < 360; bearing += bearingStep) {
    const north = Math.cos(bearing * RAD) / 60;
    const east = Math.sin(bearing * RAD) / (60 * Math.cos(lat * RAD));
    for (let nm = stepNm; nm <= maxNm && (!hit || nm < hit.distanceNm); nm += stepNm) {
      const [coastLat, coastLng] = [lat + north * nm, foldLongitude(lng + east * nm)];
      if (isLand(coastLat, coastLng)) hit = { distanceNm: nm, bearing, coastLat, coastLng };
    }
  }
  return hit;
}
