import { beforeAll, expect, test } from 'vitest';
import { RAD } from '../../../common/angles';
import { isLand } from '../../../common/land/landTest';
import { ensureLandLoaded } from '../land/loadLand';
import { rosePlace } from './rosePlace';

beforeAll(ensureLandLoaded);

test.each([
  { where: 'on the high seas, in the middle', at: { lat: 40, lng: -40 }, moved: false, isClear: true },
  { where: 'by the Azores, beside them', at: { lat: 38.6, lng: -28 }, moved: true, isClear: true },
  { where: 'in the Sahara, nowhere', at: { lat: 22, lng: 10 }, moved: false, isClear: false },
])('the rose of a zone $where', ({ at, moved, isClear }) => {
  const place = rosePlace(at, 7, isLand);
  expect(place.isClear).toBe(isClear);
  expect(place.lat === at.lat && place.lng === at.lng).toBe(!moved);
});

test('an island that is small on the chart stays in sight', () => {
  const { lat } = rosePlace({ lat: 38, lng: -28 }, 5, isLand);
  const milesPerPx = (60 * 360 * Math.cos(38 * RAD)) / (256 * 2 ** 5);
  const pico = 38.46;
  expect(Math.abs(pico - lat) * 60).toBeGreaterThan(36 * milesPerPx);
});
