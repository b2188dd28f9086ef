import { expect, test } from 'vitest';
import {
  destinationPointNm,
  foldLongitude,
  haversineNm,
  type LatLng,
  placeOnLeg,
} from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import type { ForecastArea } from '../../weather/areas/forecastArea';
import { forecastForTests, type HourForTest } from '../../weather/at/forecastForTests';
import { type LoadedWeather, loadedWeatherForWarnings, weatherAt } from '../../weather/at/weatherAt';
import { latticeOver } from '../../weather/passage/lattice';
import { weatherGridFromSummary } from '../../weather/passage/weatherGrid';
import { placesToFetch } from './forecastOnTheWay';

const NOW = Date.UTC(2026, 5, 1, 12);
const NOTHING: LoadedWeather = { file: null, areas: [], points: [] };

/** The track of a boat that makes six knots, with a point every three hours. */
function trackOf(path: readonly LatLng[], departureMs = NOW) {
  let time = departureMs;
  return path.flatMap((from, leg) => {
    const to = path[leg + 1];
    if (!to) return [{ ...from, time }];
    const hours = haversineNm(from.lat, from.lng, to.lat, to.lng) / 6;
    const pieces = Math.ceil(hours / 3);
    const track = Array.from({ length: pieces }, (_, i) => ({
      ...placeOnLeg(from, to, i / pieces),
      time: time + (hours * HOUR_MS * i) / pieces,
    }));
    time += hours * HOUR_MS;
    return track;
  });
}

function placeFrom({ lat, lng }: LatLng, courseDeg: number, nm: number): LatLng {
  const [toLat, toLng] = destinationPointNm(lat, lng, courseDeg, nm);
  return { lat: toLat, lng: foldLongitude(toLng) };
}

const north = (fromNm: number, toNm: number) => [fromNm, toNm].map((nm) => ({ lat: 40 + nm / 60, lng: -20 }));

const fetchAt = (places: readonly LatLng[], ms: number, hour: HourForTest = {}) =>
  places.map((place) =>
    forecastForTests(place, NOW - 48 * HOUR_MS, () => hour, { hours: 240, fetchedAt: ms }),
  );

/** The forecast of an area, with the same wind everywhere. */
function areaOf(places: readonly LatLng[], stepDeg: number, fetchedAt: number, windKn: number): ForecastArea {
  const [lats, lngs] = [places.map(({ lat }) => lat), places.map(({ lng }) => lng)];
  const box = {
    south: Math.min(...lats) - 1,
    north: Math.max(...lats) + 1,
    west: Math.min(...lngs) - 1,
    east: Math.max(...lngs) + 1,
  };
  const lattice = latticeOver(box, stepDeg);
  const times = Float64Array.from({ length: 80 }, (_, i) => NOW + (3 * i - 48) * HOUR_MS);
  const all = (value: number) => new Float32Array(lattice.rows * lattice.columns * times.length).fill(value);
  const series = {
    windSpeed: all(windKn),
    windDirection: all(270),
    windGust: all(windKn),
    pressure: all(1015),
    waveHeight: all(1),
  };
  return {
    box,
    grid: weatherGridFromSummary({ ...lattice, times, series }),
    atSea: [],
    fetchedAt,
    seaProblem: null,
  };
}

test('the places of a way stay where they are while the boat sails, until three hours have passed', () => {
  const places = placesToFetch([trackOf(north(0, 200))], NOTHING, NOW);
  const milesNorth = places.map(({ lat }) => Math.round(60 * (lat - 40)));
  expect(milesNorth).toEqual(Array.from({ length: 21 }, (_, i) => 200 - 10 * i));
  const onHand = { ...NOTHING, points: fetchAt(places, NOW) };
  expect(placesToFetch([trackOf(north(13, 200))], onHand, NOW + 2.9 * HOUR_MS)).toEqual([]);
  const later = placesToFetch([trackOf(north(14, 200))], onHand, NOW + 3 * HOUR_MS);
  expect(later).toHaveLength(20);
});

test('a way to another harbour has only the places that differ', () => {
  const way = north(0, 36);
  const places = placesToFetch([trackOf(way)], NOTHING, NOW);
  expect(places.map(({ lat }) => Math.round(60 * (lat - 40)))).toEqual([36, 26, 16, 6, 0]);
  const [start, end] = way as [LatLng, LatLng];
  const besides = { lat: end.lat, lng: -19.75 };
  const both = placesToFetch(
    [trackOf(way), trackOf([start, placeOnLeg(start, end, 0.7), besides])],
    NOTHING,
    NOW,
  );
  expect(both.slice(0, 5)).toEqual(places);
  expect(both.length).toBeLessThan(8);
});

test('nothing is fetched for what lies beyond the forecast', () => {
  const places = placesToFetch([trackOf(north(0, 1500))], NOTHING, NOW);
  expect(Math.max(...places.map(({ lat }) => 60 * (lat - 40)))).toBeLessThan(6.5 * 24 * 6);
  expect(placesToFetch([trackOf(north(0, 50), NOW + 8 * 24 * HOUR_MS)], NOTHING, NOW)).toEqual([]);
});

test('a forecast of yesterday is fetched again for a boat that arrives after its end', () => {
  const midnight = NOW + 12 * HOUR_MS;
  const way = north(0, 60);
  const track = trackOf(way, midnight + 6.2 * 24 * HOUR_MS);
  const points = placesToFetch([track], NOTHING, midnight + HOUR_MS).map((place) =>
    forecastForTests(place, midnight - 24 * HOUR_MS, () => ({}), { fetchedAt: midnight - HOUR_MS }),
  );
  expect(points).toHaveLength(7);
  expect(placesToFetch([trackOf(way, midnight)], { points }, midnight + HOUR_MS)).toEqual([]);
  expect(placesToFetch([track], { points }, midnight + HOUR_MS)).toHaveLength(7);
});

test('after one request a way is read from the new forecast all along, whatever is on board from before', () => {
  let state = 7;
  const random = (from: number, to: number) => {
    state = (state * 16807) % 2147483647;
    return from + ((to - from) * state) / 2147483647;
  };
  const readFromBefore: string[] = [];
  for (let round = 0; round < 100; round++) {
    const path = [{ lat: random(-60, 60), lng: random(-180, 180) }];
    let course = random(0, 360);
    for (let leg = 0; leg < random(1, 4); leg++) {
      course += random(-70, 70);
      path.push(placeFrom(path.at(-1) as LatLng, course, random(3, 100)));
    }
    const track = trackOf(path, NOW + random(0, 24) * HOUR_MS);
    const somewhere = () =>
      placeFrom(track[Math.floor(random(0, track.length))] as LatLng, random(0, 360), random(0, 20));
    const before = () => NOW - random(3, 40) * HOUR_MS;
    const old: ForecastPoint[] = Array.from({ length: random(0, 40) }, () =>
      fetchAt([somewhere()], before()),
    ).flat();
    const areas = [0.05, 0.25, 0.5, 1, 2].slice(random(0, 5)).map((step) => areaOf(path, step, before(), 8));
    const onBoard = loadedWeatherForWarnings({ file: null, areas, points: old }, NOW);
    const fetched = fetchAt(placesToFetch([track], onBoard, NOW), NOW, { windKn: 40 });
    const onHand = { ...onBoard, points: [...old, ...fetched] };
    for (const [i, from] of track.slice(0, -1).entries())
      for (const part of [0, 0.3, 0.7, 1]) {
        const { wind } = weatherAt(onHand, placeOnLeg(from, track[i + 1] as LatLng, part), from.time);
        if (wind?.value.speed !== 40) readFromBefore.push(`way ${round}, point ${i + part}`);
      }
  }
  expect(readFromBefore).toEqual([]);
});
