import { RAD } from '../../../common/angles';
import type { LandTest } from '../../../common/land/landTest';
import type { Box } from '../../../common/sphere';
import type { CrossSeaRisk } from '../crossSea';

/** Values are the wind in knots, wave heights in metres, or the angle between swell and wind waves in degrees. */
export type HeatmapType = 'wind' | 'wave' | 'crossSea';

export interface HeatmapPoint {
  lat: number;
  lng: number;
  value: number;
  /** For cross seas only. */
  risk?: CrossSeaRisk;
}

/** Everything that is needed to render a heatmap. Sent to the worker. */
export interface HeatmapRequest {
  type: HeatmapType;
  dataPoints: readonly HeatmapPoint[];
  /** Pixels. */
  w: number;
  h: number;
  /** The visible part of the chart. */
  view: Box;
  /** Degrees from a point within which its value is used. */
  reachDeg: number;
  /** From 0 to 1. */
  opacity: number;
}

type Colour = readonly [red: number, green: number, blue: number, alpha: number];
type Ramp = readonly [value: number, colour: Colour][];

const WIND: Ramp = [
  [0, [20, 60, 140, 60]],
  [10, [40, 180, 200, 100]],
  [17, [74, 222, 128, 120]],
  [25, [251, 191, 36, 140]],
  [35, [251, 146, 60, 160]],
  [50, [220, 38, 127, 180]],
];

const WAVES: Ramp = [
  [0, [10, 20, 80, 50]],
  [0.5, [30, 60, 160, 80]],
  [1, [40, 160, 180, 100]],
  [2, [74, 200, 100, 120]],
  [3, [240, 200, 40, 140]],
  [4, [251, 146, 40, 155]],
  [6, [239, 68, 68, 170]],
  [8, [200, 30, 140, 185]],
];

const CROSS_SEA: Ramp = [
  [0, [74, 222, 128, 50]],
  [45, [251, 191, 36, 110]],
  [90, [248, 113, 113, 150]],
  [180, [238, 30, 140, 180]],
];

/** The colours for wind speeds in knots and wave heights in metres. */
export const HEATMAP_RAMPS = { wind: WIND, wave: WAVES };
/** How strongly they cover the chart. */
export const HEATMAP_OPACITY = { wind: 0.45, wave: 0.4 };

const HARMLESS: Colour = [74, 222, 128, 40];
const NOTHING: Colour = [0, 0, 0, 0];

function colourOn(ramp: Ramp, value: number): Colour {
  const above = ramp.findIndex(([start]) => value < start);
  if (above < 0) return ramp.at(-1)?.[1] ?? NOTHING;
  const [end, last] = ramp[above] as Ramp[number];
  const [start, first] = ramp[Math.max(0, above - 1)] as Ramp[number];
  const t = end > start ? (value - start) / (end - start) : 0;
  return first.map((channel, i) =>
    Math.round(channel + ((last[i] as number) - channel) * t),
  ) as unknown as Colour;
}

export const windHeatmapColor = (windKn: number) => colourOn(WIND, windKn);
export const waveHeatmapColor = (heightM: number) => colourOn(WAVES, heightM);
export const crossSeaHeatmapColor = (angle: number, risk: CrossSeaRisk) =>
  risk === 'none' && angle < 30 ? HARMLESS : colourOn(CROSS_SEA, angle);

/** The latitude at a fraction of the height of a Mercator chart, from the top. */
function latitudeAt({ south, north }: Box, fraction: number): number {
  const y = (lat: number) => Math.asinh(Math.tan(lat * RAD));
  return Math.atan(Math.sinh(y(north) + fraction * (y(south) - y(north)))) / RAD;
}

/** A spatial index with squares as wide as the points' reach, so that only nine squares are searched for a place. */
class PointIndex {
  private readonly squares = new Map<number, HeatmapPoint[]>();
  private readonly pointsAround = new Map<number, HeatmapPoint[]>();
  private readonly reachDeg: number;

  constructor(points: readonly HeatmapPoint[], reachDeg: number) {
    this.reachDeg = reachDeg;
    for (const point of points) {
      const square = this.squareOf(point.lat, point.lng);
      const pointsInSquare = this.squares.get(square);
      if (pointsInSquare) pointsInSquare.push(point);
      else this.squares.set(square, [point]);
    }
  }

  private squareOf(lat: number, lng: number, rowsUp = 0, columnsRight = 0): number {
    const row = Math.floor(lat / this.reachDeg) + rowsUp;
    return row * ROW_FACTOR + Math.floor(lng / this.reachDeg) + columnsRight;
  }

  pointsNear(lat: number, lng: number): readonly HeatmapPoint[] {
    const square = this.squareOf(lat, lng);
    const cachedPoints = this.pointsAround.get(square);
    if (cachedPoints) return cachedPoints;
    const points = [-1, 0, 1].flatMap((up) =>
      [-1, 0, 1].flatMap((right) => this.squares.get(this.squareOf(lat, lng, up, right)) ?? []),
    );
    this.pointsAround.set(square, points);
    return points;
  }
}

/** Factor between rows in a square's key, larger than the number of squares in a row. */
const ROW_FACTOR = 1_000_000;

/** Distance in degrees below which a point's value is used unchanged. */
const SAME_PLACE_DEG = 0.01;
/** Maximum number of points that a pixel is interpolated from. */
const MAX_POINTS = 6;

interface Value {
  value: number;
  risk: CrossSeaRisk;
}

/** The mean of the nearest points, weighted by distance; null if none is in reach. */
function valueAt(near: readonly HeatmapPoint[], lat: number, lng: number, reachDeg: number): Value | null {
  const pointsInReach: { point: HeatmapPoint; distance2: number }[] = [];
  for (const point of near) {
    const distance2 = (point.lng - lng) ** 2 + (point.lat - lat) ** 2;
    if (distance2 < SAME_PLACE_DEG ** 2) return { value: point.value, risk: point.risk ?? 'none' };
    if (distance2 <= reachDeg ** 2) pointsInReach.push({ point, distance2 });
  }
  if (pointsInReach.length === 0) return null;
  if (pointsInReach.length > MAX_POINTS)
    pointsInReach.sort((a, b) => a.distance2 - b.distance2).length = MAX_POINTS;
  let weights = 0;
  let value = 0;
  let risk: CrossSeaRisk = 'none';
  for (const { point, distance2 } of pointsInReach) {
    const weight = 1 / distance2 ** 1.25;
    weights += weight;
    value += weight * point.value;
    if (point.risk === 'high' || risk === 'none') risk = point.risk ?? risk;
  }
  return { value: value / weights, risk };
}

/** The box around all points, with a margin of half a grid step, which is a third of `reachDeg`. */
function paintedBox(points: readonly HeatmapPoint[], reachDeg: number): Box {
  const margin = reachDeg / 3;
  const box = { south: 90, west: Number.POSITIVE_INFINITY, north: -90, east: Number.NEGATIVE_INFINITY };
  for (const { lat, lng } of points) {
    box.south = Math.min(box.south, lat - margin);
    box.north = Math.max(box.north, lat + margin);
    box.west = Math.min(box.west, lng - margin);
    box.east = Math.max(box.east, lng + margin);
  }
  return box;
}

/** Renders the image as RGBA bytes, the northern row first. Transparent where no value is known. */
export function renderHeatmap(request: HeatmapRequest): Uint8ClampedArray<ArrayBuffer> {
  const { type, dataPoints, w, h, view, reachDeg, opacity } = request;
  const bytes = new Uint8ClampedArray(w * h * 4);
  const index = new PointIndex(dataPoints, reachDeg);
  const painted = paintedBox(dataPoints, reachDeg);
  for (let y = 0; y < h; y++) {
    const lat = latitudeAt(view, (y + 0.5) / h);
    if (lat < painted.south || lat > painted.north) continue;
    for (let x = 0; x < w; x++) {
      const lng = view.west + ((x + 0.5) / w) * (view.east - view.west);
      if (lng < painted.west || lng > painted.east) continue;
      const value = valueAt(index.pointsNear(lat, lng), lat, lng, reachDeg);
      if (!value) continue;
      const [red, green, blue, alpha] = colourOf(type, value);
      bytes.set([red, green, blue, Math.round(alpha * opacity)], (y * w + x) * 4);
    }
  }
  return bytes;
}

/** Makes the pixels over land transparent. */
export function clearLand(
  bytes: Uint8ClampedArray,
  { w, h, view }: Pick<HeatmapRequest, 'w' | 'h' | 'view'>,
  isLand: LandTest,
) {
  for (let y = 0; y < h; y++) {
    const lat = latitudeAt(view, (y + 0.5) / h);
    for (let x = 0; x < w; x++) {
      const alpha = (y * w + x) * 4 + 3;
      if (bytes[alpha] && isLand(lat, view.west + ((x + 0.5) / w) * (view.east - view.west)))
        bytes[alpha] = 0;
    }
  }
}

function colourOf(type: HeatmapType, { value, risk }: Value): Colour {
  if (type === 'crossSea') return crossSeaHeatmapColor(value, risk);
  return type === 'wind' ? windHeatmapColor(value) : waveHeatmapColor(value);
}
