import type { ReactNode } from 'react';
import type { LatLng } from '../../../../common/sphere';
import { OccupiedSpace, type Rectangle } from '../canvas/chartText';
import type { Mark } from '../canvas/mark';
import type { Frame } from '../canvas/mercator';
import type { PlaceKind } from './place';

/** Coordinates the layers that write on one chart: their labels don't overlap, and places share one popup for a position. */

/** Who has precedence where there isn't room for all: the first gets it. */
const RANKS = ['route', 'passage', 'warning', 'place', 'climate'] as const;
export type Rank = (typeof RANKS)[number];

/** A place as a popup shows it. */
export interface PlaceEntry {
  id: string;
  name: string;
  kind?: PlaceKind;
  addToRoute?: () => void;
  /** Content below the name. */
  about: (close: () => void) => ReactNode;
}

/** The rectangles of a layer's marks and labels, in pixels from the world's north-west corner. */
interface Drawing {
  zoom: number;
  /** Always drawn. */
  marks: readonly Rectangle[];
  /** Drawn where there is room. */
  labels: readonly Rectangle[];
  /** Small boxes along its lines. Names may cross a line, but the climate's large signs may not. */
  lines: readonly Rectangle[];
}

/** A layer that writes on the chart, as the other layers see it. */
export interface SharedLayer {
  rank: Rank;
  /** Null until it is painted. */
  drawing: Drawing | null;
  /** The places at a position, if the layer has places. */
  entriesAt?: (position: LatLng) => readonly PlaceEntry[];
  paintAgain: () => void;
}

/** The layers of each chart. */
const charts = new WeakMap<object, Set<SharedLayer>>();

/** Adds a layer to its chart. Returns the function that removes it. */
export function joinChart(map: object, layer: SharedLayer): () => void {
  const layers = charts.get(map) ?? new Set();
  charts.set(map, layers.add(layer));
  return () => {
    layers.delete(layer);
    if (layer.drawing) for (const other of layers) if (isBelow(other, layer)) other.paintAgain();
  };
}

const isBelow = (layer: SharedLayer, other: SharedLayer) =>
  RANKS.indexOf(layer.rank) > RANKS.indexOf(other.rank);

const otherLayersOn = (map: object, layer: SharedLayer) =>
  [...(charts.get(map) ?? [])].filter((other) => other !== layer);

/** The places of other layers at a position. Several layers often have the same harbour. */
export const entriesInOtherLayers = (map: object, layer: SharedLayer, position: LatLng) =>
  otherLayersOn(map, layer).flatMap((other) => other.entriesAt?.(position) ?? []);

/** The places of all layers at a position. */
export const entriesAt = (map: object, position: LatLng) =>
  [...(charts.get(map) ?? [])].flatMap((layer) => layer.entriesAt?.(position) ?? []);

const shifted = ({ left, top, ...size }: Rectangle, x: number, y: number) => ({
  left: left + x,
  top: top + y,
  ...size,
});

/**
 * Calls `write` to write a layer's labels, in the space that its own marks and the other layers leave free; `write` takes what it
 * uses. Layers of a lower rank don't count, and are repainted if they have a label there. So is one of the same rank whose label is
 * under one of this layer's marks. Returns whether anything was written.
 */
export function writeAmongOthers(
  map: object,
  layer: SharedLayer,
  { zoom, left, top, width, height }: Frame,
  marks: readonly Mark<unknown>[],
  write: (room: OccupiedSpace) => void,
  lines: readonly Rectangle[] = [],
): boolean {
  const room = new OccupiedSpace(width, height);
  const boxes = marks.map(({ x, y, radius }) => ({
    left: x - radius,
    top: y - radius,
    width: 2 * radius,
    height: 2 * radius,
  }));
  for (const box of boxes) room.take(box);
  const others = otherLayersOn(map, layer).filter(({ drawing }) => drawing?.zoom === zoom);
  const inFrame = (worldBoxes: readonly Rectangle[] = []) =>
    worldBoxes.map((box) => shifted(box, -left, -top));
  const boxesOfOthers = others.flatMap((other) => {
    if (isBelow(other, layer)) return [];
    const labels = inFrame(other.drawing?.labels);
    const marksOfOther = inFrame(other.drawing?.marks);
    const linesOfOther = layer.rank === 'climate' ? inFrame(other.drawing?.lines) : [];
    if (isBelow(layer, other)) return [...marksOfOther, ...labels, ...linesOfOther];
    const uncoveredLabels = labels.filter((label) => room.isFree(label));
    if (uncoveredLabels.length < labels.length) other.paintAgain();
    return [...marksOfOther, ...uncoveredLabels];
  });
  for (const box of boxesOfOthers) room.take(box);
  const before = room.boxes.length;
  write(room);
  const labels = room.boxes.slice(before);
  const inWorld = (frameBoxes: readonly Rectangle[]) => frameBoxes.map((box) => shifted(box, left, top));
  const hadMore = layer.drawing?.zoom === zoom && layer.drawing.labels.length > labels.length;
  layer.drawing = { zoom, marks: inWorld(boxes), labels: inWorld(labels), lines: inWorld(lines) };
  const below = others.filter((other) => isBelow(other, layer));
  const isCrowded = ({ drawing }: SharedLayer) =>
    hadMore || inFrame(drawing?.labels).some((label) => !room.isFree(label));
  const crowdedNames = below.filter((other) => other.rank !== 'climate' && isCrowded(other));
  for (const box of lines) room.take(box);
  const crowdedSigns = below.filter((other) => other.rank === 'climate' && isCrowded(other));
  for (const other of [...crowdedNames, ...crowdedSigns]) other.paintAgain();
  return labels.length > 0;
}
