import type { ReactNode } from 'react';
import type { LatLng } from '../../../../common/sphere';
import { OccupiedSpace, type Rectangle } from '../canvas/chartText';
import type { Mark } from '../canvas/mark';
import type { Frame } from '../canvas/mercator';
import type { PlaceKind } from './place';

/** Coordinates the layers of places on one chart: their labels don't overlap, and they share one popup for a position. */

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
  marks: readonly Rectangle[];
  labels: readonly Rectangle[];
}

/** The data of a layer of places that the other layers use. */
export interface SharedLayer {
  /** Null until it is painted. */
  drawing: Drawing | null;
  entriesAt: (position: LatLng) => readonly PlaceEntry[];
  paintAgain: () => void;
}

/** The layers of each chart. */
const charts = new WeakMap<object, Set<SharedLayer>>();

/** Adds a layer to its chart. Returns the function that removes it. */
export function joinChart(map: object, layer: SharedLayer): () => void {
  const layers = charts.get(map) ?? new Set();
  charts.set(map, layers.add(layer));
  return () => void layers.delete(layer);
}

const otherLayersOn = (map: object, layer: SharedLayer) =>
  [...(charts.get(map) ?? [])].filter((other) => other !== layer);

/** The places of other layers at a position. Several layers often have the same harbour. */
export const entriesInOtherLayers = (map: object, layer: SharedLayer, position: LatLng) =>
  otherLayersOn(map, layer).flatMap((other) => other.entriesAt(position));

/** The places of all layers at a position. */
export const entriesAt = (map: object, position: LatLng) =>
  [...(charts.get(map) ?? [])].flatMap((layer) => layer.entriesAt(position));

const shifted = ({ left, top, ...size }: Rectangle, x: number, y: number) => ({
  left: left + x,
  top: top + y,
  ...size,
});

/**
 * Calls `write` to write a layer's labels, in the space that its own marks and the other layers leave free. Another layer whose
 * label is under one of this layer's marks is repainted.
 */
export function writeAmongOthers(
  map: object,
  layer: SharedLayer,
  frame: Frame,
  marks: readonly Mark<unknown>[],
  write: (room: OccupiedSpace) => readonly Rectangle[],
) {
  const { zoom, left, top } = frame;
  const room = new OccupiedSpace(frame.width, frame.height);
  const boxes = marks.map(({ x, y, radius }) => ({
    left: x - radius,
    top: y - radius,
    width: 2 * radius,
    height: 2 * radius,
  }));
  for (const box of boxes) room.take(box);
  const otherLayers = otherLayersOn(map, layer).filter(({ drawing }) => drawing?.zoom === zoom);
  const inFrame = (worldBoxes: readonly Rectangle[] = []) =>
    worldBoxes.map((box) => shifted(box, -left, -top));
  const boxesOfOthers = otherLayers.flatMap(({ drawing, paintAgain }) => {
    const labels = inFrame(drawing?.labels);
    const uncoveredLabels = labels.filter((label) => room.isFree(label));
    if (uncoveredLabels.length < labels.length) paintAgain();
    return [...inFrame(drawing?.marks), ...uncoveredLabels];
  });
  for (const box of boxesOfOthers) room.take(box);
  const inWorld = (frameBoxes: readonly Rectangle[]) => frameBoxes.map((box) => shifted(box, left, top));
  layer.drawing = { zoom, marks: inWorld(boxes), labels: inWorld(write(room)) };
}
