import * as v from 'valibot';
import { type LatLng, longitudeDifference } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { nameOfWaypoint } from '../../planning/routes/alongRoute';

/** Categories of marine heatwaves, after Hobday: moderate, strong, severe, extreme. */
export type HeatwaveCategory = 1 | 2 | 3 | 4;
export const HEATWAVE_CATEGORIES = [1, 2, 3, 4] as const;

const Category = v.picklist(HEATWAVE_CATEGORIES);

export interface HeatwaveCell extends LatLng {
  category: HeatwaveCategory;
}

const isCell = (cell: Partial<HeatwaveCell> | null): cell is HeatwaveCell =>
  typeof cell?.lat === 'number' && typeof cell.lng === 'number' && v.is(Category, cell.category);

const HeatwaveEvent = v.pipe(
  v.object({
    id: v.string(),
    centerLat: v.number(),
    centerLng: v.number(),
    bounds: v.object({ south: v.number(), north: v.number(), west: v.number(), east: v.number() }),
    maxCategory: Category,
    meanCategory: v.number(),
    cellCount: v.number(),
    approxAreaKm2: v.number(),
  }),
  v.transform(({ centerLat, centerLng, ...event }) => ({ ...event, lat: centerLat, lng: centerLng })),
);
export type HeatwaveEvent = v.InferOutput<typeof HeatwaveEvent>;

/** The marine heatwaves of one day. `cells` lists only the grid cells that lie in a heatwave. */
export const HeatwaveSnapshot = v.object({
  meta: v.object({
    date: v.pipe(v.string(), v.isoDate()),
    gridDeg: v.fallback(v.pipe(v.number(), v.minValue(0.01)), 0.5),
  }),
  events: v.pipe(
    v.array(v.fallback(v.nullable(HeatwaveEvent), null)),
    v.transform((events) => events.filter((event) => event !== null)),
  ),
  // Checked by hand: a schema for each of tens of thousands of cells would be slow.
  cells: v.pipe(
    v.custom<unknown[]>(Array.isArray),
    v.transform((cells): HeatwaveCell[] => (cells as (Partial<HeatwaveCell> | null)[]).filter(isCell)),
  ),
});
export type HeatwaveSnapshot = v.InferOutput<typeof HeatwaveSnapshot>;

/** Age from which a snapshot is too old. NOAA's data are one or two days old when they are published. */
const MAX_AGE_MS = 5 * DAY_MS;

/** Whether a snapshot is too old to describe the sea of today. */
export const isPastHeatwaves = ({ meta }: Pick<HeatwaveSnapshot, 'meta'>, nowMs: number) =>
  nowMs - Date.parse(meta.date) > MAX_AGE_MS;

/**
 * Distance from a cell's centre within which places belong to it, as a part of the cell's size. A little over half, so that
 * no place between two cells is missed.
 */
const REACH_CELLS = 0.6;

/** The category of the heatwave at a place: 0 for none, null without data. */
export function mhwCategoryAt(
  snapshot: HeatwaveSnapshot | null,
  lat: number,
  lng: number,
): HeatwaveCategory | 0 | null {
  if (!snapshot) return null;
  const reachDeg = REACH_CELLS * snapshot.meta.gridDeg;
  const isNear = (cell: LatLng) =>
    Math.abs(cell.lat - lat) <= reachDeg && Math.abs(longitudeDifference(cell.lng, lng)) <= reachDeg;
  return snapshot.cells.find(isNear)?.category ?? 0;
}

/** A waypoint that lies in a marine heatwave. */
export interface MhwAlert extends LatLng {
  waypointName: string;
  category: HeatwaveCategory;
  /** Day of the observation. */
  date: string;
}

/** The waypoints that lie in a heatwave; null without data. */
export const heatwavesOnRoute = (
  snapshot: HeatwaveSnapshot | null,
  waypoints: readonly (LatLng & { name?: string })[],
): MhwAlert[] | null =>
  snapshot &&
  waypoints.flatMap(({ lat, lng }, i) => {
    const category = mhwCategoryAt(snapshot, lat, lng);
    return category
      ? [{ lat, lng, category, date: snapshot.meta.date, waypointName: nameOfWaypoint(waypoints, i) }]
      : [];
  });
