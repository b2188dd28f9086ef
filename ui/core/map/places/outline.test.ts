/*
 * Tests hits on an area with a hole and on a line, both lying across 180°.
 */
import { expect, test } from 'vitest';
import { type Frame, xInFrame, yInFrame } from '../canvas/mercator';
import { isOnOutline, outlineOf } from './outline';
import type { Place } from './place';

const worldPx = 4096;
/** 1000 by 1000 pixels around 0° N 180°, with some 11 pixels to a degree. */
const frame: Frame = {
  zoom: 4,
  worldPx,
  left: worldPx - 500,
  top: worldPx / 2 - 500,
  width: 1000,
  height: 1000,
};

const square = (half: number): [number, number][] => [
  [half, 180 - half],
  [half, -180 + half],
  [-half, -180 + half],
  [-half, 180 - half],
];
const place = { id: '', name: '', kind: '', lat: 0, lng: 180 };
/**
 * The second ring is the hole. Eastwards from 185° a ray crosses its edge at 190° and the outer
 * one at 200°, an even number, so the point is outside; from 195° it crosses only the outer one.
 */
const ring: Place = { ...place, area: [square(20), square(10)] };
const line: Place = {
  ...place,
  line: [
    [0, 170],
    [0, -170],
  ],
};

// 0.4° is under 5 pixels from the line, within the limit of 8, while 195° is 5° or some 57 pixels
// past its end.
test.each([
  { point: 'inside an area', place: ring, lat: 15, lng: 195, isOn: true },
  { point: 'in the hole of an area', place: ring, lat: 5, lng: 185, isOn: false },
  { point: 'beside an area', place: ring, lat: 0, lng: 205, isOn: false },
  { point: 'on a line', place: line, lat: 0.4, lng: 181, isOn: true },
  { point: 'beyond the end of a line', place: line, lat: 0, lng: 195, isOn: false },
])('hit test across 180°: a point $point is a hit: $isOn', ({ place: outlinedPlace, lat, lng, isOn }) => {
  const outline = outlineOf(outlinedPlace);
  if (!outline) throw new Error('no outline');
  expect(isOnOutline(frame, outline, xInFrame(frame, lng), yInFrame(frame, lat), 8)).toBe(isOn); // a hit is up to 8 pixels away
});
