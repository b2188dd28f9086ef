/*
 * Draws artificial seas, with a known heel and horizon, and checks what `findHorizon` and
 * `isNight` make of them. The noise is computed from the pixel's index, so each run sees the same
 * images.
 */
import { expect, test } from 'vitest';
import { RAD } from '../../../common/angles';
import { findHorizon, SMALL_WIDTH } from './horizon';
import { isNight } from './night';
import type { RgbImage } from './view';

const HEIGHT = 180;

interface Sea {
  /**
   * Positive values raise the horizon on the right side of the image.
   */
  heelDeg?: number;
  /** The number of rows over which sky and sea blend. */
  hazeRows?: number;
  skyLight?: number;
  seaLight?: number;
  /**
   * Added to the blue channel only; 0 makes the image grey.
   */
  blue?: number;
  /** The boat's own deck covers the lowest fifth. */
  hasDeck?: boolean;
}

/** An image with the horizon 20 rows above the middle, and some noise. */
function sea({
  heelDeg = 0,
  hazeRows = 0,
  skyLight = 190,
  seaLight = 110,
  blue = 20,
  hasDeck,
}: Sea): RgbImage {
  const slope = Math.tan(heelDeg * RAD);
  const rgb = new Uint8Array(3 * SMALL_WIDTH * HEIGHT);
  for (let i = 0; i < rgb.length / 3; i++) {
    const x = (i % SMALL_WIDTH) - SMALL_WIDTH / 2;
    // Rows below the horizon, negative in the sky. The 20 rows are measured at a right angle to
    // the horizon, so the vertical distance grows with the heel: at 25° it is 20 / 0.906, about 22
    // rows.
    const below = Math.floor(i / SMALL_WIDTH) - HEIGHT / 2 + 20 / Math.cos(Math.atan(slope)) + x * slope;
    // The share of sea in the pixel. A haze of 24 rows blends from 12 rows above the horizon to 12
    // below it.
    const part = hazeRows ? Math.min(1, Math.max(0, 0.5 + below / hazeRows)) : Number(below > 0);
    const light = skyLight + part * (seaLight - skyLight) + ((i * 7919) % 7) - 3;
    // The deck begins at row 144 of 180, below row 126, where the search ends.
    const isDeck = hasDeck && i / SMALL_WIDTH > 0.8 * HEIGHT;
    rgb.set(isDeck ? [235, 235, 235] : [light, light, light + blue], 3 * i);
  }
  return { width: SMALL_WIDTH, height: HEIGHT, rgb };
}

test.each([
  { why: 'without heel', heelDeg: 0, measuredDeg: null },
  { why: 'with a strong heel', heelDeg: 25, measuredDeg: null },
  { why: 'with a heel to port', heelDeg: -14, measuredDeg: null },
  { why: 'when the heel sensor lags', heelDeg: 20, measuredDeg: 14 },
  { why: 'above the boat’s own deck', heelDeg: 15, measuredDeg: null, hasDeck: true },
  { why: 'below a sky that is darker than the sea', heelDeg: 10, measuredDeg: null, skyLight: 80 },
])('the horizon is found $why', ({ measuredDeg, ...scene }) => {
  const horizon = findHorizon(sea(scene), measuredDeg);
  // A missing horizon becomes NaN here, which fails the comparison. The tolerance of 2° is one
  // step of the search.
  expect(Math.abs(Number(horizon?.heelDeg) - scene.heelDeg)).toBeLessThanOrEqual(2);
  // `y` is a share of the width, so 20 rows above the middle is -20 / 320, and the sum should be
  // near 0.
  expect(Math.abs(Number(horizon?.y) * SMALL_WIDTH + 20)).toBeLessThanOrEqual(3);
});

// Fog gives sky and sea the same light, so only noise is left. The fogged lens has enough
// contrast, but three of its 24 rows hold only about an eighth of it, far less than the required
// 0.75.
test.each([
  { why: 'fog', seaLight: 190 },
  { why: 'fog above the boat’s own deck', seaLight: 190, hasDeck: true },
  { why: 'a fogged lens', hazeRows: 24 },
  { why: 'a sky alone', hazeRows: 400 },
])('$why has no horizon', (scene) => {
  expect(findHorizon(sea(scene), null)).toBeNull();
  expect(findHorizon(sea(scene), 10)).toBeNull();
});

// The grey day and the possible infrared image have identical pixels, so only `hasSun` can tell
// them apart. Null stands for an unknown position.
test.each([
  { what: 'a bright image after sunset', hasSun: false, isDark: true },
  { what: 'a bright image without colour, which may be infrared', hasSun: null, blue: 0, isDark: true },
  { what: 'a grey day', hasSun: true, blue: 0, isDark: false },
  { what: 'a dark image by day', hasSun: true, skyLight: 50, seaLight: 30, isDark: true },
  { what: 'an image with colours at an unknown position', hasSun: null, isDark: false },
])('$what: isNight is $isDark', ({ hasSun, isDark, ...scene }) => {
  expect(isNight(sea(scene), hasSun)).toBe(isDark);
});
