/*
 * Runs the painting, hit testing and box making of chart lines against a frame with simple
 * numbers. A stub context records only the move and line calls, rounded to whole pixels, so that a
 * painted path can be compared as a list of short texts. The cases grow from a short line on the
 * equator to one that circles the Earth thousands of times.
 */
import { expect, test, vi } from 'vitest';
import type { Frame } from './mercator';
import { boxesAlong, isOnLine, paintLines } from './paintLines';

// Passes colour and opacity through, so that these tests don't depend on the contrast adjustment.
vi.mock('./legibleLine', () => ({ legibleLine: (colour: string, opacity: number) => ({ colour, opacity }) }));

/** The whole world, 1024 pixels wide, with 180° in the middle. */
const frame: Frame = { zoom: 2, worldPx: 1024, left: 512, top: 0, width: 1024, height: 1024 };

function painted(path: { lat: number; lng: number }[], parts?: { from: number; to: number }[]): string[] {
  const calls: string[] = [];
  const note = (name: string) => (x: number, y: number) =>
    calls.push(`${name} ${Math.round(x)} ${Math.round(y)}`);
  const context = {
    moveTo: note('move'),
    lineTo: note('line'),
    beginPath() {},
    setLineDash() {},
    stroke() {},
  };
  paintLines(context as unknown as CanvasRenderingContext2D, frame, [
    { path, colour: '#fff', width: 2, ...(parts && { parts }) },
  ]);
  return calls;
}

test('a line across 180° is painted in one piece, and can be hit there', () => {
  const path = [170, -170, -160].map((lng) => ({ lat: 0, lng }));
  // A degree is 1024 / 360 = 2.84 pixels, so 170° is at 512 - 28 = 484. A second "move" would mean
  // a break at 180°.
  expect(painted(path)).toEqual(['move 484 512', 'line 540 512', 'line 569 512']);
  expect(isOnLine(frame, { path, colour: '', width: 2 }, 512, 514)).toBe(true);
  expect(isOnLine(frame, { path, colour: '', width: 2 }, 700, 512)).toBe(false);
});

test('a leg over many latitudes is painted as a curve, of which only the chosen parts can be drawn', () => {
  const leg = [
    { lat: 0, lng: 180 },
    { lat: 60, lng: 240 },
  ];
  const curve = painted(leg);
  expect([curve[0], curve.at(-1)]).toEqual(['move 512 512', 'line 683 297']); // 60° N is at 1.317 radians on a Mercator chart
  // Half way, at 30° N (0.549 radians), the straight line would be at 405.
  expect(painted(leg, [{ from: 0.5, to: 1 }])[0]).toBe('move 597 422');
  // Each tiny part needs one segment, so a move and a line.
  expect(painted(leg, [{ from: 0, to: 0.001 }, { from: 0.5, to: 0.501 }])).toHaveLength(4); // biome-ignore format: a row
});

test('a line that leads round the Earth a thousand times is painted, and has no more boxes than the frame has room for', () => {
  // Steps of 7° make 200,000 × 7 / 360, about 3,900 turns.
  const path = Array.from({ length: 200_000 }, (_, i) => ({ lat: i % 60, lng: ((i * 7) % 360) - 180 }));
  expect(painted(path).length).toBeGreaterThan(200_000);
  expect(boxesAlong(frame, path).length).toBeLessThan(30_000);
});
