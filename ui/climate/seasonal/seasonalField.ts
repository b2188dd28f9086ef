import type { LandTest } from '../../../common/land/landTest';
import { foldLongitude, type LatLng, unwrapLongitude } from '../../../common/sphere';
import type { SeasonalForecast } from './seasonal';

// Puts one month of the seasonal forecast on a regular grid round the Earth, from which `seasonalContours.ts` draws contours.
// Many nodes of the grid have no value: the forecast is loaded only for the seas that the sailor has looked at, and first on
// coarser grids. So each square of the grid is marked as covered or not, and contours are drawn only in the covered ones.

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

/** Longitude at which the world is cut open. All grids of the weather service have nodes on it. */
const CUT_LNG = 20;
/**
 * Stride in nodes of the coarsest grid on which gaps are filled. The number of rows is a multiple of it, plus one, so that each
 * coarser grid ends at the last row.
 */
export const WIDEST_STRIDE = 8;
/** Maximum distance between the forecast model's coast and the true one. */
const SHORE_DEG = 0.5;
/** To be covered, a square larger than this needs two corners with a value, and a smaller one needs one. */
const WIDE_DEG = 5;

type Grid = Pick<SeasonalField, 'stepDeg' | 'south' | 'west' | 'width' | 'height'>;

const smallest = (values: readonly number[]) => values.reduce((a, b) => Math.min(a, b));
const largest = (values: readonly number[]) => values.reduce((a, b) => Math.max(a, b));

/**
 * The longitude plus or minus whole turns, so that it lies east of `CUT_LNG`. The thousandth of a step keeps a place on the cut
 * itself at the western edge.
 */
const eastOfCut = (lng: number, stepDeg: number) => unwrapLongitude(lng, CUT_LNG + 180 - stepDeg / 1000);

/** The grid that has a node at each place of the forecast. */
function gridOf({ stepDeg, widestDeg, places }: SeasonalForecast): Grid {
  // Whether the places were loaded on several grids, each with the nodes of the coarser ones.
  const isNested = widestDeg > stepDeg;
  const lats = places.map(({ lat }) => lat);
  const lngs = places.map(({ lng }) => eastOfCut(lng, stepDeg));
  const south = isNested ? Math.floor(smallest(lats) / widestDeg) * widestDeg : smallest(lats);
  const strides = Math.max(1, Math.ceil((largest(lats) - south) / stepDeg / WIDEST_STRIDE));
  return {
    stepDeg,
    south,
    west: isNested ? CUT_LNG : smallest(lngs),
    width: Math.round(360 / stepDeg),
    height: WIDEST_STRIDE * strides + 1,
  };
}

/** Index of the node at a place. */
const nodeIndex = ({ stepDeg, south, west, width }: Grid, { lat, lng }: LatLng) =>
  Math.round((lat - south) / stepDeg) * width +
  (Math.round((eastOfCut(lng, stepDeg) - west) / stepDeg) % width);

/** What is known of a node, by its index. */
interface NodeTests {
  hasValue(index: number): boolean;
  /** Whether the forecast has the node, with or without a value. */
  isLoaded(index: number): boolean;
  /**
   * Whether the node lies on land or at the shore. Such nodes may lack a value: the sea has no temperature there, and inland
   * nodes aren't requested.
   */
  isAshore(index: number): boolean;
}

/** Returns `NodeTests.isAshore`, which caches its results. */
function shoreTest({ stepDeg, south, west, width }: Grid, isLand: LandTest): NodeTests['isAshore'] {
  const results = new Map<number, boolean>();
  const offsets = [0, -SHORE_DEG, SHORE_DEG];
  const isNearLand = (index: number) => {
    const lat = south + Math.floor(index / width) * stepDeg;
    const lng = west + (index % width) * stepDeg;
    return offsets.some((dLat) =>
      offsets.some((dLng) => Math.abs(lat + dLat) <= 90 && isLand(lat + dLat, foldLongitude(lng + dLng))),
    );
  };
  return (index) => {
    const isAshore = results.get(index) ?? isNearLand(index);
    results.set(index, isAshore);
    return isAshore;
  };
}

/**
 * Finds the squares with enough data, for `SeasonalField.isCovered`. Begins with the squares of the coarsest grid: where their
 * corners are known, all smaller squares within them are covered.
 */
function coveredSquares({ stepDeg, width, height }: Grid, widestDeg: number, nodes: NodeTests) {
  const isCovered = new Uint8Array(width * height);
  for (let stride = Math.round(widestDeg / stepDeg); stride >= 1; stride /= 2)
    for (let row = 0; row + stride < height; row += stride)
      for (let column = 0; column < width; column += stride) {
        const east = (column + stride) % width;
        const corners = [row, row + stride].flatMap((y) => [y * width + column, y * width + east]);
        const minValues = stride * stepDeg > WIDE_DEG ? 2 : 1;
        if (corners.filter(nodes.hasValue).length < minValues) continue;
        if (!corners.every((corner) => nodes.isLoaded(corner) || nodes.isAshore(corner))) continue;
        for (let y = row; y < row + stride; y++)
          isCovered.fill(1, y * width + column, y * width + column + stride);
      }
  return isCovered;
}

/** Indices of the four squares that meet at a node. */
function squaresAround(index: number, width: number): number[] {
  const west = index % width === 0 ? index + width - 1 : index - 1;
  return [index, west, index - width, west - width].filter((square) => square >= 0);
}

/** Puts one month of a forecast on the grid; null when it has no data at all. */
export function seasonalField(
  forecast: SeasonalForecast,
  month: number,
  isLand: LandTest,
): SeasonalField | null {
  const { places, widestDeg } = forecast;
  if (!places.some(({ anomalies }) => (anomalies[month] ?? null) !== null)) return null;
  const grid = gridOf(forecast);
  const anomalies = new Float64Array(grid.width * grid.height).fill(Number.NaN);
  const loadedNodes = new Set<number>();
  for (const place of places) {
    const index = nodeIndex(grid, place);
    anomalies[index] = place.anomalies[month] ?? Number.NaN;
    loadedNodes.add(index);
  }
  const nodes: NodeTests = {
    hasValue: (index) => !Number.isNaN(anomalies[index]),
    isLoaded: (index) => loadedNodes.has(index),
    isAshore: shoreTest(grid, isLand),
  };
  const isCovered = coveredSquares(grid, widestDeg, nodes);
  // Nothing is interpolated around a node at sea for which the service has no value.
  for (const index of loadedNodes) {
    if (nodes.hasValue(index) || nodes.isAshore(index)) continue;
    for (const square of squaresAround(index, grid.width)) isCovered[square] = 0;
  }
  return { ...grid, anomalies, isCovered };
}
