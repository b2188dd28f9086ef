import { expect, test, vi } from 'vitest';
import { writeLabels } from './paintPlaces';
import { joinChart, type Rank, type SharedLayer, writeAmongOthers } from './sharedChart';

const frame = { zoom: 8, worldPx: 65536, left: 0, top: 0, width: 400, height: 200 };
const mark = (item: string, x: number) => ({ item, x, y: 100, radius: 10 });

/** Adds a layer of places to a chart. Its `write` draws labels and returns the x at which each begins. */
function layerOn(map: object, rank: Rank = 'place') {
  const layer: SharedLayer = { rank, drawing: null, paintAgain: vi.fn() };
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

test('a label is written on a free side of its mark, or not at all', () => {
  const { write } = layerOn({});
  // "hemmed in" has a cluster on its right, and the label of "left" on its left.
  const marks = [mark('left', 100), mark('hemmed in', 190), mark('right', 300)];
  // The mark's radius is 10, the gap 5 and the label's width 50: 100 + 10 + 5 on the right, 300 - 10 - 5 - 50 on the left.
  expect(write(marks, [mark('', 215), mark('', 330)])).toEqual({ left: 115, right: 235 });
});

test('labels avoid those of other layers, and a layer is repainted when a new mark covers its label', () => {
  const map = {};
  const first = layerOn(map);
  const second = layerOn(map);
  expect(first.write([mark('Camaret', 100)])).toEqual({ Camaret: 115 });
  // The second layer's frame begins 20 px farther east.
  expect(second.write([mark('Port Vauban', 90)], [], { ...frame, left: 20 })).toEqual({ 'Port Vauban': 105 });
  expect(first.layer.paintAgain).toHaveBeenCalledOnce();
  expect(second.layer.paintAgain).not.toHaveBeenCalled();
  expect(first.write([mark('Camaret', 100)])).toEqual({ Camaret: 35 });
});

test('the sailor’s route is labelled first: a name there gives way, and returns when the route has gone', () => {
  const map = {};
  const places = layerOn(map);
  const route = layerOn(map, 'route');
  expect(places.write([mark('Camaret', 100)])).toEqual({ Camaret: 115 });
  expect(route.write([mark('12 NM', 115)])).toEqual({ '12 NM': 130 }); // written as if the place weren't there
  expect(places.layer.paintAgain).toHaveBeenCalledOnce();
  expect(places.write([mark('Camaret', 100)])).toEqual({ Camaret: 35 });
  route.write([]);
  expect(places.layer.paintAgain).toHaveBeenCalledTimes(2);
  expect(route.layer.paintAgain).not.toHaveBeenCalled();
});
