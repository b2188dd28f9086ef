import { expect, test } from 'vitest';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { defaultIsochroneConfig } from '../isochroneConfig';
import { placesToFetch } from './forecastOnTheWay';
import { reckonPassage } from './reckonPassage';

const NOW = Date.UTC(2026, 5, 1);
const LORIENT = { lat: 47.5, lng: -3.6 };
const HORTA = { lat: 38.5, lng: -28.5 };
const nothing = { file: null, areas: [], points: [], climatology: null };
const passage = (departureMs = NOW) =>
  reckonPassage({
    legs: [[LORIENT, HORTA]],
    departureMs,
    speedKn: 6,
    polar: null,
    onHand: nothing,
    limits: WEATHER_THRESHOLDS,
    routingLimits: defaultIsochroneConfig().safetyLimits,
  });

const answerAt = (place: LatLng) =>
  ({
    ...place,
    days: [],
    marine: [],
    hours: [{}],
    seaHours: { time: [] },
    fetchedAt: NOW,
  }) as unknown as ForecastPoint;

test('forecasts are fetched every 50 miles within the forecast’s time, and again after three hours', () => {
  const places = placesToFetch(passage(), nothing, NOW);
  expect(places.length).toBeGreaterThan(18);
  expect(places.length).toBeLessThan(24);
  const last = places.at(-1) ?? LORIENT;
  expect(haversineNm(LORIENT.lat, LORIENT.lng, last.lat, last.lng)).toBeLessThan(7 * 24 * 6 + 1);
  const answered = places.map(answerAt);
  const askedAt = (ms: number) => placesToFetch(passage(), { ...nothing, points: answered }, ms).length;
  expect(askedAt(NOW + 2 * HOUR_MS)).toBeLessThan(2); // the forecast reaches farther by then
  expect(askedAt(NOW + 4 * HOUR_MS)).toBeGreaterThanOrEqual(places.length);
  expect(placesToFetch(passage(NOW + 21 * DAY_MS), nothing, NOW)).toEqual([]);

  // An answer without waves, a little off the new position: it is fetched again at its own position.
  const lacksSea = {
    ...answered[3],
    lat: (answered[3]?.lat ?? 0) + 0.1,
    seaHours: undefined,
  } as ForecastPoint;
  const points = answered.with(3, lacksSea);
  expect(placesToFetch(passage(), { ...nothing, points }, NOW)).toEqual([lacksSea]);
});

test('after a waypoint is moved, only the gap between the earlier answers is fetched', () => {
  const way = [40, 40.8].map((lat) => ({ lat, lng: -20 }));
  const northwards = reckonPassage({
    legs: [way],
    departureMs: NOW,
    speedKn: 6,
    polar: null,
    onHand: nothing,
    limits: WEATHER_THRESHOLDS,
    routingLimits: defaultIsochroneConfig().safetyLimits,
  });
  const points = [39.62, 41.2].map((lat) => answerAt({ lat, lng: -20 }));
  const [gap, ...others] = placesToFetch(northwards, { ...nothing, points }, NOW);
  expect(gap?.lat).toBeGreaterThan(40.1);
  expect(gap?.lat).toBeLessThan(40.3);
  expect(others).toEqual([]);
});
