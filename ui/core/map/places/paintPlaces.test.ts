import { expect, test } from 'vitest';
import { writeLabels } from './paintPlaces';

const frame = { zoom: 8, worldPx: 65536, left: 0, top: 0, width: 400, height: 200 };

test('a label stands beside its mark, on the side that is free, or nowhere', () => {
  const written: Record<string, number> = {};
  const context = {
    measureText: () => ({ width: 50 }),
    strokeText() {},
    fillText(text: string, x: number) {
      written[text] = x;
    },
  } as unknown as CanvasRenderingContext2D;
  const mark = (of: string, x: number) => ({ of, x, y: 100, radius: 10 });
  // To the right of "hemmed in" stands a cluster, to its left the label of "left".
  const marks = [mark('left', 100), mark('hemmed in', 190), mark('right', 300)];
  writeLabels(context, frame, marks, [mark('', 215), mark('', 330)], (name) => name);
  expect(written).toEqual({ left: 115, right: 235 });
});
