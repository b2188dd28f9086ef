import { byShownAt } from '../../../common/cellOrder';
import type {
  ChartCell,
  ChartObjects,
  PortFeatureRecord,
  RegulatedAreaRecord,
  SeamarkRecord,
  WreckRecord,
} from '../../../common/encObjects';
import { holds } from '../../../common/holds';
import { boxOf, edgesOf, rimOf, touch } from '../../../common/rim';
import type { LatLngPair } from '../../../common/sphere';
import { shapeOf } from '../../core/map/places/outline';
import type { Place } from '../../core/map/places/place';
import { type Seamark, signOf, withTheirLights } from './seamark';

type Pair = readonly [lng: number, lat: number];

interface ChartObject {
  id: string;
  cell: string;
  lat: number;
  lon: number;
  name?: string;
  geom?: string;
  /** A line's corners, or an area's rings. */
  coords?: readonly (Pair | readonly Pair[])[];
}

const isPair = (part: Pair | readonly Pair[]): part is Pair => typeof part[0] === 'number';

/** A line or area that runs over several cells is a piece in each; a place is one thing, whoever charts it. */
const keyOf = ({ id, cell, coords }: ChartObject) => (coords ? `${id} ${cell}` : id);

/** Finer than any cell: each place is told by the finest that has it. */
const CLOSEST_ZOOM = 30;

/** For each cell, what lies over it in other charts. Within a chart the host has left out what finer cells cover. */
function coversOf(charts: readonly ChartObjects[]): Map<ChartCell, readonly ChartCell[]> {
  const isOver = byShownAt(CLOSEST_ZOOM);
  const all = charts.flatMap((chart) =>
    chart.cells.map((cell) => ({ chart, cell, box: boxOf(cell.coverage.flat(2)) })),
  );
  const covers = all.map(({ chart, cell, box }) => {
    const others = all.filter((other) => other.chart !== chart && touch(other.box, box));
    return [cell, others.map((other) => other.cell).filter((other) => isOver(other, cell) < 0)] as const;
  });
  return new Map(covers);
}

/** Lines and areas that reach beyond the finer cell stay whole. */
function isCovered({ lat, lon, coords }: ChartObject, above: readonly ChartCell[]): boolean {
  if (above.length === 0) return false;
  const corners = coords?.flatMap((part): readonly Pair[] => (isPair(part) ? [part] : part)) ?? [[lon, lat]];
  return above.some(({ coverage }) =>
    coverage.some((area) => corners.every((corner) => holds(area, corner))),
  );
}

/** What all charts say, each thing once. Where two hold the same cell, only its newer edition speaks. */
export function mergeObjects(charts: readonly ChartObjects[]): ChartObjects {
  const dates = new Map<string, string>();
  for (const { name, date } of charts.flatMap(({ cells }) => cells)) {
    if (date > (dates.get(name) ?? '')) dates.set(name, date);
  }
  const current = charts.map((chart) => {
    const cells = chart.cells.filter(({ name, date }) => date === (dates.get(name) ?? ''));
    return { ...chart, cells };
  });
  const covers = coversOf(current);
  const once = <T extends ChartObject>(objectsOf: (chart: ChartObjects) => readonly T[]): T[] => {
    const known = new Map<string, T>();
    for (const chart of current) {
      const coversOn = new Map(chart.cells.map((cell) => [cell.name, covers.get(cell)]));
      for (const object of objectsOf(chart)) {
        const key = keyOf(object);
        const above = coversOn.get(object.cell);
        if (above && !known.has(key) && !isCovered(object, above)) known.set(key, object);
      }
    }
    return [...known.values()];
  };
  return {
    cells: current.flatMap(({ cells }) => cells),
    seamarks: once(({ seamarks }) => seamarks),
    wrecks: once(({ wrecks }) => wrecks),
    regulatedAreas: once(({ regulatedAreas }) => regulatedAreas),
    portFeatures: once(({ portFeatures }) => portFeatures),
  };
}

type Path = readonly Pair[];

/** Charts put the longitude first. */
export const pathOf = (path: Path): LatLngPair[] => path.map(([lng, lat]) => [lat, lng]);

/** A chart's object as the chart kit draws it. */
export function placeOf<T extends ChartObject>(object: T, kind: string): T & Place {
  return { ...object, id: keyOf(object), name: object.name ?? '', kind, lng: object.lon };
}

type Feature = ChartObjects['regulatedAreas' | 'portFeatures'][number];

/** Places, lines and areas, by their class in S-57. In place of their coordinates they have a shape that is ready to be drawn. */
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
        : shapeOf({ ...place, area: feature.coords.map(pathOf) }, rimOf(feature.coords, edges)?.map(pathOf));
    return { ...place, coords: [], shape };
  });
}

/** Where there is little room, the marks that one steers by stand over those that only explain. */
const rankOf = ({ type }: Seamark) => (/special|landmark/.test(type) ? 0 : 1);

/** Marks with all their lights. Those that look alike are one kind, which is its sign as text. */
export const markPlaces = (records: readonly SeamarkRecord[]): (Seamark & Place)[] =>
  withTheirLights(records).map((mark) => ({
    ...placeOf(mark, JSON.stringify(signOf(mark))),
    rank: rankOf(mark),
  }));

/** Deeper than any that a keel could meet. */
const DEEP_M = 1000;

/** The shallowest come first, and one of unknown depth could be at the surface. */
export const dangerPlaces = (records: readonly WreckRecord[]): (WreckRecord & Place)[] =>
  records.map((wreck) => ({
    ...placeOf(wreck, wreck.type),
    rank: DEEP_M - (wreck.depth ?? 0),
    isDanger: true,
  }));

/** What the page knows of all converted charts. */
export interface KnownObjects {
  cells: readonly ChartCell[];
  seamarks: readonly SeamarkRecord[];
  /** The same, as the chart draws them. */
  marks: readonly (Seamark & Place)[];
  wrecks: readonly (WreckRecord & Place)[];
  regulatedAreas: readonly (RegulatedAreaRecord & Place)[];
  portFeatures: readonly (PortFeatureRecord & Place)[];
}
