import * as v from 'valibot';
import { type LatLng, longitudeDifference } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';

/** Hobday's: moderate, strong, severe, extreme. */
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

/** The sea's heatwaves on a day. It lists no cell outside them. */
export const HeatwaveSnapshot = v.object({
  meta: v.object({
    date: v.pipe(v.string(), v.isoDate()),
    gridDeg: v.fallback(v.pipe(v.number(), v.minValue(0.01)), 0.5),
  }),
  events: v.pipe(
    v.array(v.fallback(v.nullable(HeatwaveEvent), null)),
    v.transform((events) => events.filter((event) => event !== null)),
  ),
  // Tens of thousands, which a schema for each would make slow.
  cells: v.pipe(
    v.custom<unknown[]>(Array.isArray),
    v.transform((cells): HeatwaveCell[] => (cells as (Partial<HeatwaveCell> | null)[]).filter(isCell)),
  ),
});
export type HeatwaveSnapshot = v.InferOutput<typeof HeatwaveSnapshot>;

/** NOAA is one or two days behind. */
const OLD_MS = 5 * DAY_MS;

/** Whether it tells no more of the sea of today. */
export const isPastHeatwaves = ({ meta }: Pick<HeatwaveSnapshot, 'meta'>, nowMs: number) =>
  nowMs - Date.parse(meta.date) > OLD_MS;

/** A place between two cells belongs to both. */
const REACH_CELLS = 0.6;

/** 0 where there is no heatwave, null where nothing is known. */
export function mhwCategoryAt(
  snapshot: HeatwaveSnapshot | null,
  lat: number,
  lng: number,
): HeatwaveCategory | 0 | null {
  if (!snapshot) return null;
  const reach = REACH_CELLS * snapshot.meta.gridDeg;
  const cell = snapshot.cells.find(
    (one) => Math.abs(one.lat - lat) <= reach && Math.abs(longitudeDifference(one.lng, lng)) <= reach,
  );
  return cell?.category ?? 0;
}

export interface MhwAlert extends LatLng {
  waypointName: string;
  category: HeatwaveCategory;
  /** The day that it was observed. */
  date: string;
}

/** The waypoints that lie in a heatwave; null where nothing is known. */
export const heatwavesOnRoute = (
  snapshot: HeatwaveSnapshot | null,
  waypoints: readonly (LatLng & { name?: string })[],
): MhwAlert[] | null =>
  snapshot &&
  waypoints.flatMap(({ lat, lng, name }, i) => {
    const category = mhwCategoryAt(snapshot, lat, lng);
    return category
      ? [{ lat, lng, category, date: snapshot.meta.date, waypointName: name || `WPT ${i + 1}` }]
      : [];
  });
