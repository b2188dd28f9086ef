import { expect, test } from 'vitest';
import { RAD } from '../../../common/angles';
import { findHorizon, SMALL_WIDTH } from './horizon';
import { isNight } from './night';
import type { Picture } from './view';

const HEIGHT = 180;

interface Sea {
  heelDeg?: number;
  /** Over how many rows sky and sea run into each other. */
  hazeRows?: number;
  skyLight?: number;
  seaLight?: number;
  blue?: number;
  /** The boat's own coachroof lies across the lowest fifth. */
  hasDeck?: boolean;
}

/** A horizon 20 rows above the middle, and the noise of a real picture. */
function sea({
  heelDeg = 0,
  hazeRows = 0,
  skyLight = 190,
  seaLight = 110,
  blue = 20,
  hasDeck,
}: Sea): Picture {
  const slope = Math.tan(heelDeg * RAD);
  const rgb = new Uint8Array(3 * SMALL_WIDTH * HEIGHT);
  for (let i = 0; i < rgb.length / 3; i++) {
    const x = (i % SMALL_WIDTH) - SMALL_WIDTH / 2;
    const below = Math.floor(i / SMALL_WIDTH) - HEIGHT / 2 + 20 / Math.cos(Math.atan(slope)) + x * slope;
    const part = hazeRows ? Math.min(1, Math.max(0, 0.5 + below / hazeRows)) : Number(below > 0);
    const light = skyLight + part * (seaLight - skyLight) + ((i * 7919) % 7) - 3;
    const isDeck = hasDeck && i / SMALL_WIDTH > 0.8 * HEIGHT;
    rgb.set(isDeck ? [235, 235, 235] : [light, light, light + blue], 3 * i);
  }
  return { width: SMALL_WIDTH, height: HEIGHT, rgb };
}

test.each([
  { why: 'upright', heelDeg: 0, told: null },
  { why: 'on a boat whose heel nobody tells', heelDeg: 25, told: null },
  { why: 'to port', heelDeg: -14, told: null },
  { why: 'when the instrument is late', heelDeg: 20, told: 14 },
  { why: 'above the boat’s own deck', heelDeg: 15, told: null, hasDeck: true },
  { why: 'below a sky that is darker than the sea', heelDeg: 10, told: null, skyLight: 80 },
])('the horizon is found $why', ({ told, ...how }) => {
  const horizon = findHorizon(sea(how), told);
  expect(Math.abs(Number(horizon?.heelDeg) - how.heelDeg)).toBeLessThanOrEqual(2);
  expect(Math.abs(Number(horizon?.y) * SMALL_WIDTH + 20)).toBeLessThanOrEqual(3);
});

test.each([
  { why: 'fog', seaLight: 190 },
  { why: 'fog above the boat’s own deck', seaLight: 190, hasDeck: true },
  { why: 'a fogged lens', hazeRows: 24 },
  { why: 'a sky alone, which is darker above', hazeRows: 400 },
])('$why shows no horizon', (how) => {
  expect(findHorizon(sea(how), null)).toBeNull();
  expect(findHorizon(sea(how), 10)).toBeNull();
});

test.each([
  { why: 'the sun is down, however bright the picture', hasSun: false, isDark: true },
  { why: 'a bright picture without colour may be infrared', hasSun: null, blue: 0, isDark: true },
  { why: 'a grey day has little colour, but sun', hasSun: true, blue: 0, isDark: false },
  { why: 'a picture is too dark', hasSun: true, skyLight: 50, seaLight: 30, isDark: true },
  { why: 'nobody knows the sun, but there is colour', hasSun: null, isDark: false },
])('$why: dark is $isDark', ({ hasSun, isDark, ...how }) => {
  expect(isNight(sea(how), hasSun)).toBe(isDark);
});
