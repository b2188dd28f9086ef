import { expect, test } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import { defaultIsochroneConfig } from '../../routing/isochroneConfig';
import { unknownOnTheWay } from '../../routing/passage/gapsText';
import { judgingForTests } from '../../routing/passage/judgingForTests';
import { type PassageInput, simulatePassage } from '../../routing/passage/simulatePassage';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import type { WeatherHere } from '../../weather/at/weatherAt';
import { compareDepartureTimes, firstDepartureToCompare } from './compareDepartureTimes';
import { buildRouteWeatherTimeline, comfortOf, timelineAlerts } from './routeWeather';

const NOW = Date.UTC(2026, 5, 12);

/** A forecast of a place, hour by hour for two days. */
const forecastAt = (lat: number, windKn: (hour: number) => number): ForecastPoint => {
  const hours = Array.from({ length: 48 }, (_, hour) => ({
    time: new Date(NOW + hour * HOUR_MS).toISOString().slice(0, 16),
    windSpeed: windKn(hour),
    windDir: 0,
    windGust: windKn(hour) + 2,
    pressure: 1015,
    pressureTendency3h: null,
    cloudCover: null,
    precipitation: null,
  }));
  const time = hours.map((hour) => hour.time);
  const seaHours = { time, wave_height: time.map((_, hour) => (windKn(hour) > 30 ? 5 : 1)) };
  return { lat, lng: -20, days: [], marine: [], hours, seaHours, fetchedAt: NOW };
};

/** Waypoints 60 miles apart on a meridian, at 6 knots. */
const passageInput = (points: ForecastPoint[], waypoints = [40, 41, 42]): PassageInput => {
  const places = waypoints.map((lat): LatLng => ({ lat, lng: -20 }));
  return {
    legs: places.slice(1).map((to, i) => [places[i] as LatLng, to]),
    departureMs: NOW,
    speedKn: 6,
    polar: null,
    limits: WEATHER_THRESHOLDS,
    onHand: { file: null, areas: [], points, warningsAtMs: NOW },
    routingLimits: defaultIsochroneConfig().safetyLimits,
  };
};
const calm = (_hour: number) => 8;
/** A gale from hour 4 to 7, when a boat that left at hour 0 has sailed about half a degree. */
const gale = (hour: number) => (hour >= 4 && hour < 7 ? 38 : 8);
/** Forecasts every half degree of latitude. `halfWay` is the wind in the middle of the first leg. */
const places = (halfWay = calm) =>
  [40, 40.5, 41, 41.5, 42].map((lat) => forecastAt(lat, lat === 40.5 ? halfWay : calm));

test('the worst hour of a leg is listed between its waypoints only if it is worse than both', () => {
  const rows = buildRouteWeatherTimeline(simulatePassage(passageInput(places(gale))), WEATHER_THRESHOLDS, []);
  expect(rows.map(({ waypointIndex, isOnTheWay }) => [waypointIndex, isOnTheWay])).toEqual([
    [0, false],
    [0, true],
    [1, false],
    [2, false],
  ]);
  expect(rows[1]).toMatchObject({ timeMs: NOW + 4 * HOUR_MS, weather: { wind: { value: { speed: 38 } } } });
  expect((rows[2]?.timeMs ?? 0) - NOW).toBeCloseTo(10.007 * HOUR_MS, -4); // 60.04 miles at 6 knots
});

test('hours without a known wind are counted', () => {
  const passage = simulatePassage(passageInput(places().slice(0, 3))); // valid up to 41.5° N, five hours before the arrival
  const unknown = unknownOnTheWay(passage, 'wind');
  expect(unknown?.hours).toBeGreaterThan(4);
  expect(unknown?.hours).toBeLessThan(6);
  expect(unknownOnTheWay(simulatePassage(passageInput(places())), 'sea')).toBeNull();
});

test('a departure is judged by the weather on its passage, and is no GO beyond the forecast, with an old forecast, or if the route crosses land', async () => {
  const judging = judgingForTests(NOW);
  const points = Array.from({ length: 9 }, (_, i) => forecastAt(40 + i / 4, i < 4 && i > 0 ? gale : calm));
  const ranked = await compareDepartureTimes(passageInput(points), judging);
  const times = [...ranked].sort((a, b) => a.departureTime.getTime() - b.departureTime.getTime());
  // The departures are six hours apart, and the passage takes 20 hours: the last three arrive after the end of the forecast. The
  // second is less than six hours behind the gale.
  expect(times.map(({ verdict }) => verdict).join(' ')).toBe('WAIT CAUTION GO GO GO CAUTION CAUTION CAUTION');
  expect(times[0]).toMatchObject({ worst: [{ timeMs: NOW + 4 * HOUR_MS, lat: expect.closeTo(40.4, 2) }] });
  expect(times.map(({ weatherScore }) => weatherScore)).toEqual([3, 80, 80, 80, 80, null, null, null]);
  expect(ranked[0]).toBe(times[2]);

  const old = await compareDepartureTimes(passageInput(places()), { ...judging, nowMs: NOW + 2 * DAY_MS });
  expect(old.map(({ verdict }) => verdict)).not.toContain('GO');
  expect(old[0]?.reason).toBe('oldWeather');

  const leg = { legIndex: 0, from: { lat: 40, lng: -20 }, to: { lat: 41, lng: -20 }, stretches: [] };
  const drawnClosed = { ...judging, closed: { affected: [leg], isChecking: false } };
  const departure = (await compareDepartureTimes(passageInput(points), drawnClosed)).find(
    ({ departureTime }) => departureTime.getTime() === NOW + 12 * HOUR_MS,
  );
  expect(departure).toMatchObject({ verdict: 'CAUTION', reason: 'closedLegs' });
});

test('in the calm middle of a deep low no departure is a GO', async () => {
  const judging = judgingForTests(NOW);
  const inLow = places().map((point) => ({
    ...point,
    hours: point.hours.map((hour) => ({ ...hour, pressure: point.lat === 41 ? 985 : 1015 })),
  }));
  const times = await compareDepartureTimes(passageInput(inLow), judging);
  expect(times.map(({ verdict }) => verdict)).not.toContain('GO');
  expect(times.find(({ coveredShare }) => coveredShare === undefined)?.reason).toBe('pressureFall');
});

test('the list of compared departures stays the same when the sailor plans one of them', () => {
  const listedMs = NOW + 18 * HOUR_MS;
  expect(firstDepartureToCompare(NOW, listedMs, NOW)).toBe(NOW);
  expect(firstDepartureToCompare(NOW, listedMs + HOUR_MS, NOW)).toBe(listedMs + HOUR_MS);
  expect(firstDepartureToCompare(NOW, listedMs, NOW + 1)).toBe(listedMs);
});

const fromFile = <T>(value: T) => ({ value, source: 'file', fetchedAt: NOW }) as const;
const weather = (windKn: number, wavesM: number, gust: number | null = null) =>
  ({
    wind: fromFile({ speed: windKn, direction: 0, gust }),
    sea: fromFile({ height: wavesM }),
    pressure: fromFile(1013),
    current: null,
    seaLevel: null,
    rain: null,
  }) satisfies WeatherHere;

test.each([
  { windKn: 15, wavesM: 1.5, comfort: 'good', alerts: [] },
  { windKn: 26, wavesM: 1, comfort: 'rough', alerts: ['alertGale'] },
  { windKn: 34, wavesM: 1, comfort: 'rough', alerts: ['alertStorm'] },
  { windKn: 10, wavesM: 4.1, comfort: 'dangerous', alerts: ['alertHighSeas'] },
  { windKn: 8, gustKn: 48, wavesM: 1, comfort: 'rough', alerts: [] },
])('wind of $windKn kn with gusts of $gustKn kn and waves of $wavesM m is $comfort', (row) => {
  const { windKn, gustKn = null, wavesM, comfort, alerts } = row;
  const hour = weather(windKn, wavesM, gustKn);
  expect(comfortOf(hour)).toBe(comfort);
  expect(comfortOf({ ...hour, sea: null })).toBeNull();
  expect(timelineAlerts(hour, 45)).toEqual(alerts);
});
