import type { LandTest } from '../../../common/land/landTest';
import { foldLongitude, unwrapLongitude } from '../../../common/sphere';
import type { SeasonalForecast } from './seasonal';

/** A month's anomalies on a grid round the Earth: row by row from the south, each eastwards from `west`. */
export interface SeasonalField {
  stepDeg: number;
  south: number;
  west: number;
  width: number;
  height: number;
  /** NaN where nobody has told any. */
  anomalies: Float64Array<ArrayBuffer>;
  /** For each place, 1 when enough is known of the square to its north-east. */
  isCovered: Uint8Array<ArrayBuffer>;
}

/** The Earth is cut open here. All grids of the service have places on it. */
const CUT_LNG = 20;
/** Grids are worked out from wide to fine, so their rows are a multiple of this and one. */
export const WIDEST_STRIDE = 8;
/** The forecast's own coast lies about so far off the true one. */
const SHORE_DEG = 0.5;
/** A square of more degrees isn't known by a single corner. */
const WIDE_DEG = 5;

/** Null when nothing is known of the month. */
export function seasonalField(
  { stepDeg, widestDeg, places }: SeasonalForecast,
  month: number,
  isLand: LandTest,
): SeasonalField | null {
  if (!places.some(({ anomalies }) => (anomalies[month] ?? null) !== null)) return null;
  const eastOfCut = (lng: number) => unwrapLongitude(lng, CUT_LNG + 180 - stepDeg / 1000);
  const least = (values: number[]) => values.reduce((a, b) => Math.min(a, b));
  const isNested = widestDeg > stepDeg;
  const [lats, lngs] = [places.map(({ lat }) => lat), places.map(({ lng }) => eastOfCut(lng))];
  const south = isNested ? Math.floor(least(lats) / widestDeg) * widestDeg : least(lats);
  const west = isNested ? CUT_LNG : least(lngs);
  const width = Math.round(360 / stepDeg);
  const north = lats.reduce((a, b) => Math.max(a, b));
  const height = WIDEST_STRIDE * Math.max(1, Math.ceil((north - south) / stepDeg / WIDEST_STRIDE)) + 1;
  const indexOf = (lat: number, lng: number) =>
    Math.round((lat - south) / stepDeg) * width + (Math.round((eastOfCut(lng) - west) / stepDeg) % width);

  const anomalies = new Float64Array(width * height).fill(Number.NaN);
  const isTold = new Uint8Array(width * height);
  for (const place of places) {
    const index = indexOf(place.lat, place.lng);
    anomalies[index] = place.anomalies[month] ?? Number.NaN;
    isTold[index] = 1;
  }

  const isKnown = (index: number) => !Number.isNaN(anomalies[index]);
  const shores = new Map<number, boolean>();
  /** The sea has no temperature on land, and nobody needs to ask for what lies inland. */
  const isAshore = (index: number) => {
    const known = shores.get(index);
    if (known !== undefined) return known;
    const [lat, lng] = [south + Math.floor(index / width) * stepDeg, west + (index % width) * stepDeg];
    const around = [0, -SHORE_DEG, SHORE_DEG];
    const found = around.some((up) =>
      around.some((aside) => Math.abs(lat + up) <= 90 && isLand(lat + up, foldLongitude(lng + aside))),
    );
    shores.set(index, found);
    return found;
  };

  const isCovered = new Uint8Array(width * height);
  for (let stride = Math.round(widestDeg / stepDeg); stride >= 1; stride /= 2)
    for (let row = 0; row + stride < height; row += stride)
      for (let column = 0; column < width; column += stride) {
        const east = (column + stride) % width;
        const corners = [row, row + stride].flatMap((y) => [y * width + column, y * width + east]);
        if (corners.filter(isKnown).length < (stride * stepDeg > WIDE_DEG ? 2 : 1)) continue;
        if (!corners.every((corner) => isTold[corner] || isAshore(corner))) continue;
        for (let y = row; y < row + stride; y++)
          isCovered.fill(1, y * width + column, y * width + column + stride);
      }
  // A place at sea of which the service knows nothing isn't made up from those around it.
  for (const place of places) {
    const index = indexOf(place.lat, place.lng);
    if (isKnown(index) || isAshore(index)) continue;
    const before = index % width === 0 ? index + width - 1 : index - 1;
    for (const square of [index, before, index - width, before - width])
      if (square >= 0) isCovered[square] = 0;
  }
  return { stepDeg, south, west, width, height, anomalies, isCovered };
}
