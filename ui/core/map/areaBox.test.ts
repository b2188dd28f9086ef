/*
 * Checks the arithmetic of area boxes around 180 degrees and the poles: making a box from two
 * corners, moving it, and shifting it to the copy of the world in view.
 */
import { expect, test } from 'vitest';
import { boxBetween, boxNear, movedBox } from './areaBox';

// East may exceed 180 so that it stays greater than west. In the last row both sides lose 360: 184
// becomes -176 and 190 becomes -170.
test.each([
  { why: 'drawn up and to the left', a: [43, -4], b: [48, -10], box: [43, -10, 48, -4] },
  { why: 'drawn across 180 degrees', a: [-20, 178], b: [-15, 184], box: [-20, 178, -15, 184] },
  { why: 'drawn on a copy of the world', a: [-20, 184], b: [-15, 190], box: [-20, -176, -15, -170] },
])(
  'a box $why has its west side between -180° and 180°',
  ({ a: [lat = 0, lng = 0], b: [toLat = 0, toLng = 0], box: [south, west, north, east] }) => {
    expect(boxBetween({ lat, lng }, { lat: toLat, lng: toLng })).toEqual({ south, west, north, east });
  },
);

test('a moved box keeps its size, also across 180 degrees and near a pole', () => {
  const box = { south: 80, west: 170, north: 86, east: 176 };
  // West becomes 185, thus -175, and east turns with it, so the width stays 6.
  expect(movedBox(box, 2, 15)).toEqual({ south: 82, west: -175, north: 88, east: -169 });
  // North would reach 95, so the whole box moves by 4 instead of 9.
  expect(movedBox(box, 9, 0)).toEqual({ ...box, south: 84, north: 90 });
});

test('a box is shifted to the side of 180 degrees where the chart is centred', () => {
  const box = { south: -20, west: -176, north: -15, east: -170 };
  expect(boxNear(box, 180)).toEqual({ ...box, west: 184, east: 190 });
  expect(boxNear(boxNear(box, 180), -150)).toEqual(box);
});
