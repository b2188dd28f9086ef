import type { ReactNode } from 'react';
import type { LatLng } from '../../../../common/sphere';
import { type Rectangle, TakenRoom } from '../canvas/chartText';
import type { Mark } from '../canvas/mark';
import type { Frame } from '../canvas/mercator';
import type { PlaceKind } from './place';

/** One place in a popup. */
export interface PlaceEntry {
  id: string;
  name: string;
  kind?: PlaceKind;
  addToRoute?: () => void;
  /** What is said below the name. */
  about: (close: () => void) => ReactNode;
}

/** Where a layer's marks and labels stand, in pixels of the whole world. */
interface Drawing {
  zoom: number;
  marks: readonly Rectangle[];
  labels: readonly Rectangle[];
}

/** A layer of places, as the others on its chart know it. */
export interface SharedLayer {
  drawing: Drawing | null;
  entriesAt: (at: LatLng) => readonly PlaceEntry[];
  paintAgain: () => void;
}

/** By chart. */
const charts = new WeakMap<object, Set<SharedLayer>>();

export function joinChart(map: object, layer: SharedLayer): () => void {
  const layers = charts.get(map) ?? new Set();
  charts.set(map, layers.add(layer));
  return () => void layers.delete(layer);
}

const othersOn = (map: object, layer: SharedLayer) =>
  [...(charts.get(map) ?? [])].filter((other) => other !== layer);

/** The other layers' places there: the same harbour is often known to several. */
export const entriesInOtherLayers = (map: object, layer: SharedLayer, at: LatLng) =>
  othersOn(map, layer).flatMap((other) => other.entriesAt(at));

/** All layers' places there. */
export const entriesAt = (map: object, at: LatLng) =>
  [...(charts.get(map) ?? [])].flatMap((layer) => layer.entriesAt(at));

const shifted = ({ left, top, ...size }: Rectangle, x: number, y: number) => ({
  left: left + x,
  top: top + y,
  ...size,
});

/**
 * Lets a layer write its labels where neither its own marks stand nor anything of the others. Whoever has written where
 * this layer's marks stand now, writes anew.
 */
export function writeAmongOthers(
  map: object,
  layer: SharedLayer,
  frame: Frame,
  marks: readonly Mark<unknown>[],
  write: (room: TakenRoom) => readonly Rectangle[],
) {
  const { zoom, left, top } = frame;
  const room = new TakenRoom(frame.width, frame.height);
  const boxes = marks.map(({ x, y, radius }) => ({
    left: x - radius,
    top: y - radius,
    width: 2 * radius,
    height: 2 * radius,
  }));
  for (const box of boxes) room.take(box);
  const others = othersOn(map, layer).filter(({ drawing }) => drawing?.zoom === zoom);
  const inFrame = (all: readonly Rectangle[] = []) => all.map((box) => shifted(box, -left, -top));
  const taken = others.flatMap(({ drawing, paintAgain }) => {
    const labels = inFrame(drawing?.labels);
    const staying = labels.filter((label) => room.isFree(label));
    if (staying.length < labels.length) paintAgain();
    return [...inFrame(drawing?.marks), ...staying];
  });
  for (const box of taken) room.take(box);
  const inWorld = (all: readonly Rectangle[]) => all.map((box) => shifted(box, left, top));
  layer.drawing = { zoom, marks: inWorld(boxes), labels: inWorld(write(room)) };
}
