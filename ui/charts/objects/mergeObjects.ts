import { byShownAt } from '../../../common/cellOrder';
import { boxesTouch, boxOf, edgesOf, outlineWithoutSeams } from '../../../common/cellSeams';
import type {
  ChartCell,
  ChartObjects,
  PortFeatureRecord,
  RegulatedAreaRecord,
  SeamarkRecord,
  WreckRecord,
} from '../../../common/encObjects';
import { polygonContains } from '../../../common/polygonContains';
import type { LatLngPair } from '../../../common/sphere';
import { shapeOf } from '../../core/map/places/outline';
import type { Place } from '../../core/map/places/place';
import { attachLights, type Seamark, signOf } from './seamark';

type Pair = readonly [lng: number, lat: number];

interface ChartObject {
  id: string;
  cell: string;
  lat: number;
  lon: number;
  name?: string;
  geom?: string;
  /** The points of a line, or the rings of an area. */
  coords?: readonly (Pair | readonly Pair[])[];
}

const isPair = (part: Pair | readonly Pair[]): part is Pair => typeof part[0] === 'number';

/**
 * The key that duplicates share. For lines and areas it contains the cell, because one that crosses cells has a separate piece
 * in each.
 */
const keyOf = ({ id, cell, coords }: ChartObject) => (coords ? `${id} ${cell}` : id);

/** A zoom at which the finest cell always takes precedence. */
const DEEPEST_ZOOM = 30;

/**
 * Returns, for each cell, the finer cells of other charts that overlap it. A chart is a converted file of many cells here; within
 * it the host has cut coarse cells off at finer ones.
 */
function finerCellsOf(charts: readonly ChartObjects[]): Map<ChartCell, readonly ChartCell[]> {
  const byFineness = byShownAt(DEEPEST_ZOOM);
  const allCells = charts.flatMap((chart) =>
    chart.cells.map((cell) => ({ chart, cell, box: boxOf(cell.coverage.flat(2)) })),
  );
  return new Map(
    allCells.map(({ chart, cell, box }) => {
      const finerCells = allCells
        .filter((candidate) => candidate.chart !== chart && boxesTouch(candidate.box, box))
        .map((candidate) => candidate.cell)
        .filter((candidate) => byFineness(candidate, cell) < 0);
      return [cell, finerCells];
    }),
  );
}

/** Whether all of an object lies within one of the finer cells. */
function isCovered({ lat, lon, coords }: ChartObject, finerCells: readonly ChartCell[]): boolean {
  if (finerCells.length === 0) return false;
  const points = coords?.flatMap((part): readonly Pair[] => (isPair(part) ? [part] : part)) ?? [[lon, lat]];
  return finerCells.some(({ coverage }) =>
    coverage.some((area) => points.every((point) => polygonContains(area, point))),
  );
}

/** Leaves out cells that another chart has in a newer edition. */
function withNewestEditions(charts: readonly ChartObjects[]): ChartObjects[] {
  const newestDates = new Map<string, string>();
  for (const { name, date } of charts.flatMap(({ cells }) => cells)) {
    if (date > (newestDates.get(name) ?? '')) newestDates.set(name, date);
  }
  return charts.map((chart) => {
    const cells = chart.cells.filter(({ name, date }) => date === (newestDates.get(name) ?? ''));
    return { ...chart, cells };
  });
}

/**
 * Merges the objects of all charts without duplicates. Objects are left out if a finer cell covers them, or if their cell was
 * replaced by a newer edition.
 */
export function mergeObjects(charts: readonly ChartObjects[]): ChartObjects {
  const currentCharts = withNewestEditions(charts);
  const finerCells = finerCellsOf(currentCharts);
  const merge = <T extends ChartObject>(objectsOf: (chart: ChartObjects) => readonly T[]): T[] => {
    const merged = new Map<string, T>();
    for (const chart of currentCharts) {
      const finerCellsByName = new Map(chart.cells.map((cell) => [cell.name, finerCells.get(cell)]));
      for (const object of objectsOf(chart)) {
        const key = keyOf(object);
        const coveringCells = finerCellsByName.get(object.cell); // undefined for a cell that was replaced
        if (coveringCells && !merged.has(key) && !isCovered(object, coveringCells)) merged.set(key, object);
      }
    }
    return [...merged.values()];
  };
  return {
    cells: currentCharts.flatMap(({ cells }) => cells),
    seamarks: merge(({ seamarks }) => seamarks),
    wrecks: merge(({ wrecks }) => wrecks),
    regulatedAreas: merge(({ regulatedAreas }) => regulatedAreas),
    portFeatures: merge(({ portFeatures }) => portFeatures),
  };
}

type Path = readonly Pair[];

/** Converts a path from GeoJSON's order, longitude first, to latitude first. */
export const pathOf = (path: Path): LatLngPair[] => path.map(([lng, lat]) => [lat, lng]);

/** Converts a chart object into a place, which `PlacesLayer` can draw. */
export function placeOf<T extends ChartObject>(object: T, kind: string): T & Place {
  return { ...object, id: keyOf(object), name: object.name ?? '', kind, lng: object.lon };
}

type Feature = ChartObjects['regulatedAreas' | 'portFeatures'][number];

/**
 * Converts harbour features and regulated areas into places, whose kind is their class in S-57. Lines and areas get a prepared
 * shape in place of their coordinates.
 */
export function featurePlaces<T extends Feature>(
  features: readonly T[],
  cells: readonly ChartCell[],
): (T & Place)[] {
  const edges = edgesOf(cells);
  return features.map((feature) => {
    const place = placeOf(feature, feature.s57);
    if (feature.geom === 'point') return place;
    const shape =
      feature.geom === 'line'
        ? shapeOf({ ...place, line: pathOf(feature.coords) })
        : shapeOf(
            { ...place, area: feature.coords.map(pathOf) },
            outlineWithoutSeams(feature.coords, edges)?.map(pathOf),
          );
    return { ...place, coords: [], shape };
  });
}

/** Where space is short, marks for navigation take precedence over special marks and landmarks. */
const rankOf = ({ type }: Seamark) => (/special|landmark/.test(type) ? 0 : 1);

/**
 * Converts marks into places, with their lights. The kind is the mark's appearance as JSON, so marks that look the same
 * share it.
 */
export const markPlaces = (records: readonly SeamarkRecord[]): (Seamark & Place)[] =>
  attachLights(records).map((mark) => ({
    ...placeOf(mark, JSON.stringify(signOf(mark))),
    rank: rankOf(mark),
  }));

/** Larger than any charted depth of a wreck, so that ranks are positive. */
const MAX_DEPTH_M = 1000;

/** Converts wrecks into places. The shallowest have the highest rank. One of unknown depth counts as being at the surface. */
export const dangerPlaces = (records: readonly WreckRecord[]): (WreckRecord & Place)[] =>
  records.map((wreck) => ({
    ...placeOf(wreck, wreck.type),
    rank: MAX_DEPTH_M - (wreck.depth ?? 0),
    isDanger: true,
  }));

/** The objects of all converted charts, without duplicates. */
export interface MergedObjects {
  cells: readonly ChartCell[];
  seamarks: readonly SeamarkRecord[];
  /** The seamarks as places, each with its lights. */
  marks: readonly (Seamark & Place)[];
  wrecks: readonly (WreckRecord & Place)[];
  regulatedAreas: readonly (RegulatedAreaRecord & Place)[];
  portFeatures: readonly (PortFeatureRecord & Place)[];
}
