import { expect, test } from 'vitest';
import { placeOnLeg } from '../../../common/sphere';
import { DAY_MS, HOUR_MS, utcText } from '../../../common/utcTime';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { forecastForTests } from '../../weather/at/forecastForTests';
import type { GribFile } from '../../weather/grib/decode/gribFile';
import {
  biscayFile,
  biscayPassage,
  CORUNNA,
  calm,
  RUN,
  USHANT,
  type Weather,
} from '../passage/biscayForTests';
import type { PassageInput } from '../passage/simulatePassage';
import { simulatePassage } from '../passage/simulatePassage';
import { buildPassageTimeline } from './passageTimeline';
import { buildSunEvents, sunBands } from './sunEvents';
import type { DangerEvent } from './weatherEvents';

function timelineOf(file: GribFile | null, change: Partial<PassageInput> = {}) {
  const passage = simulatePassage(biscayPassage(file, change));
  return { passage, ...buildPassageTimeline(passage, WEATHER_THRESHOLDS, RUN) };
}
const windsOf = (weather: Weather) =>
  timelineOf(biscayFile(weather, 96)).events.flatMap((event) =>
    event.type === 'wind' ? [[Math.round(event.windKn), event.isRising, event.signal]] : [],
  );

test('the timeline has the distance and arrival of its passage', () => {
  const { passage, legs, arrivalMs, events } = timelineOf(biscayFile(calm, 96));
  expect(legs[0]?.distanceNm).toBe(passage.distanceNm);
  expect([arrivalMs, legs[0]?.arrivalMs, events.at(-1)?.timeMs]).toEqual(Array(3).fill(passage.arrivalMs));
});

test('a leg that is led round land has the courses of its stretches, that of the first one first', () => {
  const way = [USHANT, { lat: USHANT.lat - 1, lng: USHANT.lng }, CORUNNA];
  const timeline = timelineOf(biscayFile(calm, 96), { legs: [way] });
  expect(timeline.legs[0]?.coursesDeg.map(Math.round)).toEqual([180, 207]);
});

test('a gale that builds and fades slowly is reported in steps', () => {
  const gale: Weather = (_, hour) => ({ windKn: 12 + Math.min(hour, 48 - hour), wavesM: 1 });
  const winds = windsOf(gale);
  // A report follows when the wind has changed by more than 10 kn since the last one.
  expect(winds.map(([kn, isRising]) => `${isRising ? '↑' : '↓'}${kn}`)).toEqual(['↑23', '↑34', '↓23', '↓12']);
  expect(windsOf(calm)).toEqual([]);
});

test('where the weather is unknown the comfort is null, and the end of the forecast is an event on the timeline', () => {
  const withoutForecast = timelineOf(null);
  expect(withoutForecast.legs[0]).toMatchObject({
    comfort: null,
    mark: 'unknown',
    windKn: null,
    wavesM: null,
  });
  expect(withoutForecast.averageComfort).toBeNull();
  const coveredHalfWay = timelineOf(biscayFile(calm, 24));
  expect(coveredHalfWay.events.find(({ type }) => type === 'forecastEnd')?.timeMs).toBe(RUN + DAY_MS);
  expect(coveredHalfWay.legs[0]).toMatchObject({ comfort: null, mark: 'unknown' });
  const inGale = timelineOf(biscayFile(() => ({ windKn: 45, wavesM: 6 }), 24));
  expect(inGale.legs[0]).toMatchObject({ mark: 'rough', exceedsLimits: true });
});

test('a leg without length is marked as unknown, not as good', () => {
  const legs = [
    [USHANT, USHANT],
    [USHANT, CORUNNA],
  ];
  const passage = simulatePassage(biscayPassage(biscayFile(calm, 96), { legs }));
  const timeline = buildPassageTimeline(passage, WEATHER_THRESHOLDS, RUN);
  expect(timeline.legs.map(({ mark }) => mark)).toEqual(['unknown', 'unsure']); // unsure, because the file has no gusts
});

test('good weather from a file without gusts is marked as unsure', () => {
  expect(new Set(timelineOf(biscayFile(calm, 96)).parts.map(({ mark }) => mark))).toEqual(
    new Set(['unsure']),
  );
});

test('a leg with a danger of the verdict isn’t marked as good, and the danger is an event', () => {
  const points = Array.from({ length: 31 }, (_, i) =>
    forecastForTests(placeOnLeg(USHANT, CORUNNA, i / 30), RUN),
  );
  const passage = simulatePassage(biscayPassage(null, { onHand: { file: null, areas: [], points } }));
  const markWith = (dangers: DangerEvent[]) =>
    buildPassageTimeline(passage, WEATHER_THRESHOLDS, RUN, dangers).legs[0]?.mark;
  const text = ['Tidal race', 'Raz'] as const;
  expect(markWith([])).toBe('good');
  expect(
    markWith([{ type: 'danger', danger: 'race', timeMs: RUN + 5 * HOUR_MS, text, signal: 'warn' }]),
  ).toBe('moderate');
});

const boat = (lat: number, lng: number, fromMs: number, hours: number) =>
  Array.from({ length: hours + 1 }, (_, i) => ({ lat, lng, timeMs: fromMs + i * HOUR_MS }));

test('a passage from 22:00 to 04:00 is at night, and in the Arctic summer there are no nights', () => {
  const evening = Date.UTC(2026, 11, 20, 22);
  expect(sunBands(boat(48.4, -4.5, evening, 6))).toEqual([
    { isNight: true, fromMs: evening, toMs: evening + 6 * HOUR_MS },
  ]);
  expect(sunBands(boat(78, 15, Date.UTC(2026, 5, 20), 48)).map(({ isNight }) => isNight)).toEqual([false]);
});

test('sunrise and sunset are at the times of the almanac', () => {
  // Brest, 21 March 2026: 06:19 and 18:31 UTC.
  const events = buildSunEvents(boat(48.39, -4.49, Date.UTC(2026, 2, 21), 24));
  expect(events.map(({ type, timeMs }) => `${type} ${utcText(timeMs).slice(11, 15)}`)).toEqual([
    'sunrise 06:1',
    'sunset 18:3',
  ]);
});
