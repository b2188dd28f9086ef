import { type Box, boxContains, foldLongitude, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import {
  GRIB_FIELDS,
  type GribField,
  type GribFile,
  type GribGrid,
  type GribPoint,
  type GribTimeStep,
  gribBounds,
  gribNodeAt,
  gribStepValidTimeMs,
} from '../grib/decode/gribFile';
import { nearestGribColumn, nearestGribRow } from '../grib/decode/gribGrid';
import { nearestGribNode } from '../grib/decode/gribLookUp';
import { interpolateGribPoints } from '../grib/decode/interpolateGrib';
import { LONGEST_STEP_MS } from '../passage/weatherGrid';
import type { Spacing, ValuesAround } from './weatherAge';

type Steps = readonly GribTimeStep[];

/** The values at a place and time. `step` is the time step at that time, or the next one if the values are interpolated. */
interface GribReading {
  point: GribPoint;
  step: GribTimeStep;
  /** As in `WeatherAge`. */
  spacing: Spacing;
  between?: ValuesAround;
}

/** A value tells of the hours and places within half of these. */
const NEAR_STEP_MS = 3 * HOUR_MS;
const NEAR_NODE_DEG = 1;

/** Distance from the nearest multiple of a spacing. */
const fromNearest = (distance: number, spacing: number) =>
  Math.abs(distance - Math.round(distance / spacing) * spacing);

/** The nodes around a place, if they are so far apart that a gale there can lie between them. */
function nodesAround({ grid }: GribTimeStep, { lat, lng }: LatLng): LatLng[] | null {
  const { firstLat, firstLng, latStep, lngStep } = grid;
  if (Math.max(Math.abs(latStep), lngStep) <= NEAR_NODE_DEG) return null;
  const fromFirstDeg = unwrapLongitude(lng, firstLng + 180) - firstLng;
  const offDeg = Math.max(fromNearest(lat - firstLat, Math.abs(latStep)), fromNearest(fromFirstDeg, lngStep));
  if (offDeg <= NEAR_NODE_DEG / 2) return null;
  const [row, column] = [Math.floor((lat - firstLat) / latStep), Math.floor(fromFirstDeg / lngStep)];
  return [row, row + 1].flatMap((r) =>
    [column, column + 1].map((c) => ({
      lat: firstLat + r * latStep,
      lng: foldLongitude(firstLng + c * lngStep),
    })),
  );
}

/** The area in which a grid has values: up to half a step outside of its nodes. */
function areaOf({ grid }: GribTimeStep): Box {
  const cachedArea = cachedAreas.get(grid);
  if (cachedArea) return cachedArea;
  const { south, west, north, east } = gribBounds({ grid });
  const halfLat = Math.abs(grid.latStep) / 2;
  const halfLng = grid.lngStep / 2;
  const area = {
    south: south - halfLat,
    west: west - halfLng,
    north: north + halfLat,
    east: east + halfLng,
  };
  cachedAreas.set(grid, area);
  return area;
}
const cachedAreas = new WeakMap<GribGrid, Box>();

/** Where and when a file has values. */
export function extentOf(file: GribFile) {
  const cachedExtent = extents.get(file);
  if (cachedExtent) return cachedExtent;
  const times = file.timeSteps.map(gribStepValidTimeMs);
  const areasByBounds = new Map(file.timeSteps.map(areaOf).map((area) => [Object.values(area).join(), area]));
  const extent = {
    startMs: times.reduce((a, b) => Math.min(a, b), Number.POSITIVE_INFINITY),
    endMs: times.reduce((a, b) => Math.max(a, b), Number.NEGATIVE_INFINITY),
    areas: [...areasByBounds.values()],
  };
  extents.set(file, extent);
  return extent;
}
const extents = new WeakMap<GribFile, { startMs: number; endMs: number; areas: readonly Box[] }>();

/** Whether a file can have a value at a place and time. Fast, for many files. */
export function reachesGrib(file: GribFile, { lat, lng }: LatLng, timeMs: number): boolean {
  const { startMs, endMs, areas } = extentOf(file);
  return timeMs >= startMs && timeMs <= endMs && areas.some((area) => boxContains(area, lat, lng));
}

/**
 * Reads a GRIB file at one place and time. Returns a function that gives a field's values, interpolated between its time
 * steps, or null if the file has none there.
 */
export function readGribAt(
  file: GribFile,
  place: LatLng,
  timeMs: number,
): (field: GribField) => GribReading | null {
  // Most fields have the same steps, so each step is read once.
  const points = new Map<GribTimeStep, GribPoint | null>();
  const pointIn = (step: GribTimeStep) => {
    const cachedPoint = points.get(step);
    if (cachedPoint !== undefined) return cachedPoint;
    const point = pointAt(step, place);
    points.set(step, point);
    return point;
  };
  return (field) => {
    const reading = readBetween(stepsWith(file, field), pointIn, timeMs);
    if (!reading) return null;
    const { point, step, stepMs } = reading;
    const isBetweenSteps =
      stepMs > NEAR_STEP_MS && fromNearest(gribStepValidTimeMs(step) - timeMs, stepMs) > NEAR_STEP_MS / 2;
    const nodes = nodesAround(step, place);
    const deg = Math.max(Math.abs(step.grid.latStep), step.grid.lngStep);
    const spacing = { deg, hours: stepMs / HOUR_MS };
    if (!isBetweenSteps && !nodes) return { point, step, spacing };
    const afterMs = gribStepValidTimeMs(step);
    const times = isBetweenSteps ? [afterMs - stepMs, afterMs] : [timeMs];
    const places = nodes ?? [place];
    const at = places.flatMap(({ lat, lng }) => times.map((time) => ({ lat, lng, timeMs: time })));
    const around = { ...(nodes && { deg }), ...(isBetweenSteps && { hours: spacing.hours }) };
    return { point, step, spacing, between: { spacing: around, at } };
  };
}

const stepsByField = new WeakMap<GribFile, Map<GribField, Steps>>();

/**
 * A field's time steps in order, cached. Waves and currents can have longer steps than the wind. Of an ensemble only the first
 * member counts.
 */
export function stepsWith(file: GribFile, field: GribField): Steps {
  const cachedSteps = stepsByField.get(file) ?? new Map<GribField, Steps>();
  stepsByField.set(file, cachedSteps);
  const steps =
    cachedSteps.get(field) ??
    file.timeSteps
      .filter(({ member, fields }) => member === file.timeSteps[0]?.member && fields[field])
      .sort((a, b) => gribStepValidTimeMs(a) - gribStepValidTimeMs(b));
  cachedSteps.set(field, steps);
  return steps;
}

/** Whether a file has any values of a field. */
export const hasGribField = (file: GribFile, field: GribField): boolean => stepsWith(file, field).length > 0;

/** Whether a file has a value of a field at a place and time. Much faster than to read it. */
export function hasGribValue(
  file: GribFile,
  field: GribField,
  { lat, lng }: LatLng,
  timeMs: number,
): boolean {
  const steps = stepsWith(file, field);
  const next = steps.findIndex((step) => gribStepValidTimeMs(step) >= timeMs);
  const after = steps[next];
  const before = after && gribStepValidTimeMs(after) > timeMs ? steps[next - 1] : after;
  if (!after || !before) return false;
  // Without the nearest node there is no value (`pointAt`).
  const row = nearestGribRow(after.grid, lat);
  const column = nearestGribColumn(after.grid, lng);
  if (row === null || column === null) return false;
  const node = row * after.grid.columns + column;
  return [before, after].every(({ fields }) => !Number.isNaN(fields[field]?.[node] ?? Number.NaN));
}

const patchyFields = new WeakMap<GribFile, readonly GribField[]>();

/** The fields that a file has, but not at this place and time, as where a part of it is masked. */
export function gribGapsAt(file: GribFile, place: LatLng, timeMs: number): GribField[] {
  const patchy =
    patchyFields.get(file) ??
    GRIB_FIELDS.filter((field) => file.timeSteps.some(({ fields }) => fields[field]?.includes(Number.NaN)));
  patchyFields.set(file, patchy);
  return patchy.filter((field) => !hasGribValue(file, field, place, timeMs));
}

function readBetween(
  steps: Steps,
  pointIn: (step: GribTimeStep) => GribPoint | null,
  timeMs: number,
): (Pick<GribReading, 'point' | 'step'> & { stepMs: number }) | null {
  const next = steps.findIndex((step) => gribStepValidTimeMs(step) >= timeMs);
  const before = steps[next - 1];
  const after = steps[next];
  const end = after && pointIn(after);
  if (!after || !end) return null;
  const afterMs = gribStepValidTimeMs(after);
  const stepMs = before ? afterMs - gribStepValidTimeMs(before) : 0;
  if (afterMs === timeMs) return { point: end, step: after, stepMs };
  const start = before && pointIn(before);
  if (!start || stepMs > LONGEST_STEP_MS) return null;
  const elapsed = 1 - (afterMs - timeMs) / stepMs;
  return { point: interpolateGribPoints(start, end, elapsed), step: after, stepMs };
}

/**
 * Interpolates one time step between the four nodes around a place, as the router does. Where one of them lacks a value,
 * as off a coast, and up to half a step outside of the grid, the nearest node is used.
 */
function pointAt(step: GribTimeStep, { lat, lng }: LatLng): GribPoint | null {
  const { grid } = step;
  const { rows, columns } = grid;
  if (!boxContains(areaOf(step), lat, lng)) return null;
  const { west, east } = gribBounds(step);
  const nearest = nearestGribNode(step, lat, lng);
  const y = (lat - grid.firstLat) / grid.latStep;
  const x = (unwrapLongitude(lng, (west + east) / 2) - west) / grid.lngStep;
  const isBetweenNodes = Math.min(rows, columns) > 1 && y >= 0 && y <= rows - 1 && x >= 0 && x <= columns - 1;
  const isOnNode = Math.abs(y - Math.round(y)) + Math.abs(x - Math.round(x)) < 1e-6;
  if (!nearest || !isBetweenNodes || isOnNode) return nearest;
  const row = Math.min(Math.floor(y), rows - 2);
  const column = Math.min(Math.floor(x), columns - 2);
  const alongRow = (gridRow: number) =>
    interpolateGribPoints(
      gribNodeAt(step, gridRow, column),
      gribNodeAt(step, gridRow, column + 1),
      x - column,
    );
  return { ...nearest, ...interpolateGribPoints(alongRow(row), alongRow(row + 1), y - row) };
}
