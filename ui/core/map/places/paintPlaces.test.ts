import { expect, test, vi } from 'vitest';
import { writeLabels } from './paintPlaces';
import { joinChart, type SharedLayer, writeAmongOthers } from './sharedChart';

const frame = { zoom: 8, worldPx: 65536, left: 0, top: 0, width: 400, height: 200 };
const mark = (of: string, x: number) => ({ of, x, y: 100, radius: 10 });

/** A layer of places on a chart; `write` answers where its labels begin. */
function layerOn(map: object) {
  const layer: SharedLayer = { drawing: null, entriesAt: () => [], paintAgain: vi.fn() };
  joinChart(map, layer);
  const write = (marks: ReturnType<typeof mark>[], others: ReturnType<typeof mark>[] = [], on = frame) => {
    const written: Record<string, number> = {};
    const context = {
      measureText: () => ({ width: 50 }),
      strokeText() {},
      fillText(text: string, x: number) {
        written[text] = x;
      },
    } as unknown as CanvasRenderingContext2D;
    writeAmongOthers(map, layer, on, [...marks, ...others], (room) =>
      writeLabels(context, room, marks, (name) => name),
    );
    return written;
  };
  return { layer, write };
}

test('a label stands beside its mark, on the side that is free, or nowhere', () => {
  const { write } = layerOn({});
  // To the right of "hemmed in" stands a cluster, to its left the label of "left".
  const marks = [mark('left', 100), mark('hemmed in', 190), mark('right', 300)];
  expect(write(marks, [mark('', 215), mark('', 330)])).toEqual({ left: 115, right: 235 });
});

test('layers write beside each other, and one whose label lies under a new mark writes again', () => {
  const map = {};
  const [first, second] = [layerOn(map), layerOn(map)];
  expect(first.write([mark('Camaret', 100)])).toEqual({ Camaret: 115 });
  // The second layer's frame begins 20 px farther east.
  expect(second.write([mark('Port Vauban', 90)], [], { ...frame, left: 20 })).toEqual({ 'Port Vauban': 105 });
  expect(first.layer.paintAgain).toHaveBeenCalledOnce();
  expect(second.layer.paintAgain).not.toHaveBeenCalled();
  expect(first.write([mark('Camaret', 100)])).toEqual({ Camaret: 35 });
});
