import { RAD } from '../../../common/angles';
import { haversineNm, type LatLng } from '../../../common/sphere';
import type { PressureGrid } from './pressureGrid';

/** The centre of a low or high. */
export interface PressureCenter extends LatLng {
  type: 'L' | 'H';
  /** Hectopascals at the node. */
  pressure: number;
}

/** Only the lowest pressure within this distance can be a low, and only the highest a high. */
const RADIUS_NM = 300;
/**
 * Minimum difference of pressure between a centre and places at `RADIUS_NM` from it. If the field ends nearer to the centre,
 * where a low is flat, less is required.
 */
const MIN_RISE_HPA = 1;
/** Lows are at or below this pressure, highs above it. */
const HIGHEST_LOW_HPA = 1013;

const DIRECTIONS = [
  [1, 0],
  [1, 1],
  [0, 1],
  [-1, 1],
  [-1, 0],
  [-1, -1],
  [0, -1],
  [1, -1],
] as const;

/**
 * Distance of the lowest point from the middle one of three neighbouring nodes, in steps. Estimated by a parabola through their
 * values.
 */
function vertexOffset(before: number, middle: number, after: number): number {
  const bend = before - 2 * middle + after;
  return bend > 0 ? Math.max(-0.5, Math.min(0.5, (before - after) / (2 * bend))) : 0;
}

/** Finds the highs and lows of a field. None is found at its edge, because the pressure beyond is unknown. */
export function detectPressureCenters(grid: PressureGrid): PressureCenter[] {
  const { rows, columns, values, bounds, latStep, lngStep } = grid;
  const latOf = (row: number) => bounds.south + row * latStep;
  const lngOf = (column: number) => bounds.west + column * lngStep;
  const isInside = (row: number, column: number) => row >= 0 && row < rows && column >= 0 && column < columns;
  const centres: PressureCenter[] = [];

  for (const [node, pressure] of values.entries()) {
    if (Number.isNaN(pressure)) continue;
    const row = Math.floor(node / columns);
    const column = node % columns;
    const type = pressure <= HIGHEST_LOW_HPA ? 'L' : 'H';
    /** Difference to another node: positive if that is higher than a low, or lower than a high. NaN if unknown. */
    const rise = (r: number, c: number) => {
      if (!isInside(r, c)) return Number.NaN;
      const difference = (values[r * columns + c] as number) - pressure;
      return type === 'L' ? difference : -difference;
    };
    const distance = (r: number, c: number) => haversineNm(latOf(row), lngOf(column), latOf(r), lngOf(c));

    /** Checks one direction, up to `RADIUS_NM` but for at least two steps, because the lowest point can be between nodes. */
    const risesTowards = ([rowStep, columnStep]: readonly [number, number]) => {
      if (!(rise(row + rowStep, column + columnStep) >= 0)) return false;
      let steps = 1;
      const hasNextNode = () => {
        const r = row + (steps + 1) * rowStep;
        const c = column + (steps + 1) * columnStep;
        return !Number.isNaN(rise(r, c)) && (steps < 2 || distance(r, c) <= RADIUS_NM);
      };
      while (hasNextNode()) steps++;
      const r = row + steps * rowStep;
      const c = column + steps * columnStep;
      return rise(r, c) >= MIN_RISE_HPA * Math.min(1, distance(r, c) / RADIUS_NM) ** 2;
    };
    if (!DIRECTIONS.every(risesTowards)) continue;

    const rowsAround = Math.ceil(RADIUS_NM / 60 / latStep);
    const columnsAround = Math.ceil(RADIUS_NM / 60 / lngStep / Math.cos(latOf(row) * RAD));
    let isDeepest = true;
    for (let r = row - rowsAround; r <= row + rowsAround && isDeepest; r++)
      for (let c = column - columnsAround; c <= column + columnsAround && isDeepest; c++)
        if (rise(r, c) < 0 && distance(r, c) <= RADIUS_NM) isDeepest = false;
    if (!isDeepest) continue;
    // Neighbouring nodes with equal pressure count once.
    if (
      centres.some(
        (other) =>
          other.type === type && haversineNm(other.lat, other.lng, latOf(row), lngOf(column)) <= RADIUS_NM,
      )
    )
      continue;

    centres.push({
      type,
      lat: latOf(row + vertexOffset(rise(row - 1, column), 0, rise(row + 1, column))),
      lng: lngOf(column + vertexOffset(rise(row, column - 1), 0, rise(row, column + 1))),
      pressure,
    });
  }
  return centres;
}
