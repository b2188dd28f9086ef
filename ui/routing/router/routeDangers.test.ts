/*
 * Gives dangersIn a single moment with a fixed north wind, varies only the current and the wave
 * height, and checks whether opposingWind is found.
 */
import { expect, test } from 'vitest';
import { dangersIn } from './routeDangers';

// A sea of 1.4 m is below the 1.5 m that suffices alone, so only its height in the stream can make
// it dangerous.
test.each([
  { why: 'a norther against the Gulf Stream', currentKn: 3.7, towardsDeg: 0, waveM: 1.4, isDangerous: true },
  { why: 'a norther with the stream', currentKn: 3.7, towardsDeg: 180, waveM: 1.4, isDangerous: false },
  {
    why: 'the same sea against a weak current',
    currentKn: 1.5,
    towardsDeg: 0,
    waveM: 1.4,
    isDangerous: false,
  },
  { why: 'a low sea against the Gulf Stream', currentKn: 3.7, towardsDeg: 0, waveM: 0.7, isDangerous: false },
  { why: 'a rough sea against a weak current', currentKn: 1, towardsDeg: 0, waveM: 1.6, isDangerous: true },
])('$why is dangerous: $isDangerous', ({ currentKn, towardsDeg, waveM, isDangerous }) => {
  const moment = {
    lat: 25.7,
    lng: -79.6,
    time: 0,
    wind: { speed: 19, direction: 0, gust: 24 },
    ifLate: [],
    before: [],
    waves: { height: waveM, period: 5, direction: 0 },
    current: { velocity: currentKn, direction: towardsDeg },
    isTidal: false,
    pressure: 1018,
  };
  // A danger that isn't found has no key at all.
  expect('opposingWind' in dangersIn([moment], new Map())).toBe(isDangerous);
});
