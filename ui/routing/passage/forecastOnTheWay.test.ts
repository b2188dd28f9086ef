import { expect, test } from 'vitest';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { defaultIsochroneConfig } from '../isochroneConfig';
import { biscayFile, biscayPassage, calm, RUN } from './biscayForTests';
import { placesToFetch } from './forecastOnTheWay';
import { simulatePassage } from './simulatePassage';

const NOW = Date.UTC(2026, 5, 1);
const LORIENT = { lat: 47.5, lng: -3.6 };
const HORTA = { lat: 38.5, lng: -28.5 };
const nothing = { file: null, areas: [], points: [] };
const passage = (departureMs = NOW) =>
  simulatePassage({
    legs: [[LORIENT, HORTA]],
    departureMs,
    speedKn: 6,
    polar: null,
    onHand: nothing,
    limits: WEATHER_THRESHOLDS,
    routingLimits: defaultIsochroneConfig().safetyLimits,
  });

const forecastAt = (place: LatLng) =>
  ({
    ...place,
    days: [],
    marine: [],
    hours: [{}],
    seaHours: { time: [] },
    fetchedAt: NOW,
  }) as unknown as ForecastPoint;

test('forecasts are fetched every 50 miles for the days that they cover, and again after three hours', () => {
  const places = placesToFetch(passage(), nothing, NOW);
  // The forecast covers a week, in which the boat makes 1,008 miles at 6 kn.
  expect(places.length).toBeGreaterThan(18);
  expect(places.length).toBeLessThan(24);
  const last = places.at(-1) ?? LORIENT;
  expect(haversineNm(LORIENT.lat, LORIENT.lng, last.lat, last.lng)).toBeLessThan(7 * 24 * 6 + 1);
  const fetchedPoints = places.map(forecastAt);
  const countToFetchAt = (ms: number) =>
    placesToFetch(passage(), { ...nothing, points: fetchedPoints }, ms).length;
  expect(countToFetchAt(NOW + 2 * HOUR_MS)).toBeLessThan(2); // the forecast reaches farther by then
  expect(countToFetchAt(NOW + 4 * HOUR_MS)).toBeGreaterThanOrEqual(places.length);
  expect(placesToFetch(passage(NOW + 21 * DAY_MS), nothing, NOW)).toEqual([]);

  // A forecast without waves that was fetched a little off the passage is fetched again at its own position.
  const lacksSea = {
    ...fetchedPoints[3],
    lat: (fetchedPoints[3]?.lat ?? 0) + 0.1,
    seaHours: undefined,
  } as ForecastPoint;
  const points = fetchedPoints.with(3, lacksSea);
  expect(placesToFetch(passage(), { ...nothing, points }, NOW)).toEqual([lacksSea]);
});

test.each([
  { ageH: 11, isFetched: false },
  { ageH: 12, isFetched: true },
])('a file of $ageH hours that covers the passage spares the request: $isFetched', ({ ageH, isFetched }) => {
  const file = biscayFile(calm, 168);
  for (const { fields } of file.timeSteps)
    Object.assign(fields, { windGust: fields.waveHeight, pressure: fields.waveHeight });
  const passageInput = biscayPassage(file, { departureMs: RUN + ageH * HOUR_MS });
  const places = placesToFetch(simulatePassage(passageInput), passageInput.onHand, RUN + ageH * HOUR_MS);
  expect(places.length > 0).toBe(isFetched);
});

test('after a waypoint is moved, a forecast is fetched only for the gap between the forecasts fetched before', () => {
  const way = [40, 40.8].map((lat) => ({ lat, lng: -20 }));
  const northwards = simulatePassage({
    legs: [way],
    departureMs: NOW,
    speedKn: 6,
    polar: null,
    onHand: nothing,
    limits: WEATHER_THRESHOLDS,
    routingLimits: defaultIsochroneConfig().safetyLimits,
  });
  const points = [39.62, 41.2].map((lat) => forecastAt({ lat, lng: -20 }));
  const [gap, ...others] = placesToFetch(northwards, { ...nothing, points }, NOW);
  expect(gap?.lat).toBeGreaterThan(40.1);
  expect(gap?.lat).toBeLessThan(40.3);
  expect(others).toEqual([]);
});
