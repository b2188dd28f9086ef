import { expect, test } from 'vitest';
import { placeInView } from './windowPlace';

const leftScreen = { left: 0, top: 0, width: 1920, height: 1050 };
const rightScreen = { left: 1920, top: 0, width: 1600, height: 900 };
const laptop = { left: 0, top: 0, width: 1366, height: 768 };
const size = { width: 1400, height: 850 };

test.each([
  // Centred in the room that the window's frame leaves: 40 pixels above it and 8 below.
  { why: 'that was never moved', saved: size, screens: [leftScreen], place: { x: 260, y: 116, ...size } },
  { why: 'that is larger than a laptop’s screen', saved: size, screens: [laptop], place: { x: 0, y: 40, width: 1366, height: 720 } }, // biome-ignore format: one case a line
  { why: 'on the second screen', saved: { x: 2000, y: 40, ...size }, screens: [leftScreen, rightScreen], place: { x: 2000, y: 40, ...size } }, // biome-ignore format: one case a line
  { why: 'on a screen that is no longer there', saved: { x: 2000, y: 40, ...size }, screens: [leftScreen], place: { x: 520, y: 40, ...size } }, // biome-ignore format: one case a line
  { why: 'that is half outside but within reach', saved: { x: -900, y: 0, ...size }, screens: [leftScreen], place: { x: -900, y: 0, ...size } }, // biome-ignore format: one case a line
  { why: 'whose title bar is above the screen', saved: { x: 10, y: -400, ...size }, screens: [leftScreen], place: { x: 10, y: 0, ...size } }, // biome-ignore format: one case a line
  { why: 'that is too small', saved: { x: 0, y: 0, width: 300, height: 200 }, screens: [leftScreen], place: { x: 0, y: 0, width: 1024, height: 700 } }, // biome-ignore format: one case a line
  { why: 'that is larger than the second screen', saved: { x: 5, y: 5, width: 3000, height: 2000 }, screens: [rightScreen], place: { x: 1920, y: 0, width: 1600, height: 900 } }, // biome-ignore format: one case a line
])('a window $why opens within reach', ({ saved, screens, place }) => {
  expect(placeInView(saved, screens)).toEqual(place);
});
