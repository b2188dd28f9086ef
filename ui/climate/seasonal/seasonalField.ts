import type { LandTest } from '../../../common/land/landTest';
import { foldLongitude, unwrapLongitude } from '../../../common/sphere';
import type { SeasonalForecast } from './seasonal';

/** One month's anomalies on a grid round the Earth, row by row from the south, each from `west` eastwards. */
export interface SeasonalField {
  stepDeg: number;
  south: number;
  west: number;
  width: number;
  height: number;
  /** NaN where unknown. */
  anomalies: Float64Array<ArrayBuffer>;
  /** For each node, 1 when the square to its north-east has enough data to draw contours in it. */
  isCovered: Uint8Array<ArrayBuffer>;
}

/** Western edge of the grid. All grids of the service have nodes on this longitude. */
const CUT_LNG = 20;
/**
 * Gaps are filled from coarse to fine grids, starting with every 8th row. So the rows are a multiple of this, plus
 * one.
 */
export const WIDEST_STRIDE = 8;
/** How far the forecast model's coast can lie off the true one. */
const SHORE_DEG = 0.5;
/** Larger squares need two corners with data. */
const WIDE_DEG = 5;

/** Puts one month of a forecast on the grid; null when it has no data at all. */
export function seasonalField(
  { stepDeg, widestDeg, places }: SeasonalForecast,
  month: number,
  isLand: LandTest,
): SeasonalField | null {
  if (!places.some(({ anomalies }) => (anomalies[month] ?? null) !== null)) return null;
  const eastOfCut = (lng: number) => unwrapLongitude(lng, CUT_LNG + 180 - stepDeg / 1000);
  const least = (values: number[]) => values.reduce((a, b) => Math.min(a, b));
  const isNested = widestDeg > stepDeg;
  const lats = places.map(({ lat }) => lat);
  const lngs = places.map(({ lng }) => eastOfCut(lng));
  const south = isNested ? Math.floor(least(lats) / widestDeg) * widestDeg : least(lats);
  const west = isNested ? CUT_LNG : least(lngs);
  const width = Math.round(360 / stepDeg);
  const north = lats.reduce((a, b) => Math.max(a, b));
  const height = WIDEST_STRIDE * Math.max(1, Math.ceil((north - south) / stepDeg / WIDEST_STRIDE)) + 1;
  const indexOf = (lat: number, lng: number) =>
    Math.round((lat - south) / stepDeg) * width + (Math.round((eastOfCut(lng) - west) / stepDeg) % width);

  const anomalies = new Float64Array(width * height).fill(Number.NaN);
  const isAnswered = new Uint8Array(width * height);
  for (const place of places) {
    const index = indexOf(place.lat, place.lng);
    anomalies[index] = place.anomalies[month] ?? Number.NaN;
    isAnswered[index] = 1;
  }

  const hasValue = (index: number) => !Number.isNaN(anomalies[index]);
  const ashoreByIndex = new Map<number, boolean>();
  /**
   * Nodes on land or at a shore may lack data: the sea has no temperature there, and inland ones aren't requested.
   */
  const isAshore = (index: number) => {
    const cached = ashoreByIndex.get(index);
    if (cached !== undefined) return cached;
    const lat = south + Math.floor(index / width) * stepDeg;
    const lng = west + (index % width) * stepDeg;
    const offsets = [0, -SHORE_DEG, SHORE_DEG];
    const isNearLand = offsets.some((dLat) =>
      offsets.some((dLng) => Math.abs(lat + dLat) <= 90 && isLand(lat + dLat, foldLongitude(lng + dLng))),
    );
    ashoreByIndex.set(index, isNearLand);
    return isNearLand;
  };

  const isCovered = new Uint8Array(width * height);
  for (let stride = Math.round(widestDeg / stepDeg); stride >= 1; stride /= 2)
    for (let row = 0; row + stride < height; row += stride)
      for (let column = 0; column < width; column += stride) {
        const east = (column + stride) % width;
        const corners = [row, row + stride].flatMap((y) => [y * width + column, y * width + east]);
        if (corners.filter(hasValue).length < (stride * stepDeg > WIDE_DEG ? 2 : 1)) continue;
        if (!corners.every((corner) => isAnswered[corner] || isAshore(corner))) continue;
        for (let y = row; y < row + stride; y++)
          isCovered.fill(1, y * width + column, y * width + column + stride);
      }
  // Around a node at sea without data nothing is interpolated.
  for (const place of places) {
    const index = indexOf(place.lat, place.lng);
    if (hasValue(index) || isAshore(index)) continue;
    const before = index % width === 0 ? index + width - 1 : index - 1;
    for (const square of [index, before, index - width, before - width])
      if (square >= 0) isCovered[square] = 0;
  }
  return { stepDeg, south, west, width, height, anomalies, isCovered };
}
