import { expect, test } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { forecastsAlong, type HourForTest } from '../../weather/at/forecastForTests';
import type { Polar } from '../polar/polar';
import { CRUISER } from '../router/passagesForTests';
import { biscayPassage, RUN } from './biscayForTests';
import { judgedPassage } from './judgedPassage';
import { judgingForTests } from './judgingForTests';
import { simulatePassage } from './simulatePassage';

const TEN_MINUTES_MS = 10 * 60_000;

/** Nineteen miles through the Raz de Sein, without a waypoint near it. */
const THROUGH_THE_RAZ = [
  { lat: 48.2, lng: -4.75 },
  { lat: 47.88, lng: -4.787 },
];
/** From Brest through the Goulet, and on to the Raz. */
const BREST_TO_RAZ = [
  { lat: 48.36, lng: -4.5 },
  { lat: 48.33, lng: -4.62 },
  { lat: 48.27, lng: -4.78 },
  { lat: 48.04, lng: -4.77 },
];

/** The passages of a day, one for each hour, in a steady west wind and two metres of sea. */
function passagesOfADay(way: readonly LatLng[], polar: Polar | null, sea: HourForTest = { wavesM: 2 }) {
  const points = forecastsAlong(way, RUN, () => ({ windKn: 12, ...sea }));
  return Array.from({ length: 25 }, (_, hour) => {
    const departureMs = RUN + hour * HOUR_MS;
    const onHand = { file: null, areas: [], points };
    const passage = simulatePassage(biscayPassage(null, { legs: [way], departureMs, polar, onHand }));
    return { arrivalMs: passage.arrivalMs, judged: judgedPassage(passage, judgingForTests(RUN)) };
  });
}

test.each([
  { speed: 'by the polar', polar: CRUISER },
  { speed: 'at the planned speed', polar: null },
])('a race between two waypoints is a CAUTION while its stream runs, $speed', ({ polar }) => {
  const verdicts = passagesOfADay(THROUGH_THE_RAZ, polar).map(({ judged }) => judged.verdict);
  // The stream turns four times a day.
  expect(verdicts.join(' ').match(/GO( GO)*/g)).toHaveLength(4);
  expect(verdicts.filter((verdict) => verdict === 'CAUTION').length).toBeGreaterThan(15);
});

test('a race whose stream runs against a high sea is a WAIT, near slack water and with the sea a CAUTION', () => {
  const sea = { wavesM: 3.5, periodS: 8, wavesFromDeg: 180 };
  const verdicts = passagesOfADay(THROUGH_THE_RAZ, CRUISER, sea).map(({ judged }) => judged.verdict);
  // The stream runs south for half of the tide, twice a day.
  expect(verdicts.join(' ').match(/WAIT( WAIT)*/g)).toHaveLength(2);
  expect(verdicts.filter((verdict) => verdict === 'CAUTION').length).toBeGreaterThan(10);
});

test('a stream slows the boat only where and while it runs: who leaves an hour later arrives at most half an hour earlier', () => {
  const arrivals = passagesOfADay(BREST_TO_RAZ, CRUISER).map(({ arrivalMs }) => arrivalMs / HOUR_MS);
  for (const [i, arrival] of arrivals.slice(1).entries())
    expect(arrival - (arrivals[i] as number)).toBeGreaterThan(-0.5);
});

test('a stream that a service has predicted speeds a drawn passage up as a built-in one does, and its race is told', () => {
  const way = [40, 40.2].map((lat) => ({ lat, lng: -73.9 }));
  const predictions = Array.from({ length: 48 }, (_, i) => ({
    time: RUN + (i * HOUR_MS) / 2,
    speed: 4,
    direction: 0,
  }));
  const predictedStreams = [{ station: { id: 'A', name: 'Narrows', lat: 40.1, lng: -73.9 }, predictions }];
  const points = forecastsAlong(way, RUN, () => ({ windKn: 12, wavesM: 2 }));
  const onHand = { file: null, areas: [], points };
  const change = { legs: [way], departureMs: RUN + HOUR_MS, polar: CRUISER, onHand };
  const [still, flowing] = [[], predictedStreams].map((predictedStreams) =>
    simulatePassage(biscayPassage(null, { ...change, predictedStreams })),
  );
  const hours = (passage = still) => ((passage?.arrivalMs ?? 0) - change.departureMs) / HOUR_MS;
  expect(hours(flowing)).toBeLessThan(0.75 * hours(still));
  expect(flowing && judgedPassage(flowing, judgingForTests(RUN)).reason).toBe('race');
});

/** The steep sea of a fresh breeze from the south. */
const FRESH = { windKn: 19, wavesM: 1.4, periodS: 5, wavesFromDeg: 180 };

test('a moderate sea is a race while the stream runs against it, and not while it runs along', () => {
  const races = passagesOfADay(THROUGH_THE_RAZ, CRUISER, FRESH).map(
    ({ judged }) => judged.route?.dangers?.race,
  );
  const heights = races.flatMap((race) => race?.wave ?? []);
  expect(Math.min(...heights)).toBeGreaterThanOrEqual(2);
  expect(heights.length).toBeGreaterThan(4);
  expect(heights.length).toBeLessThan(15);
});

test('a GO whose stream becomes dangerous within half an hour tells until when to leave, to ten minutes', () => {
  const points = forecastsAlong(THROUGH_THE_RAZ, RUN, () => FRESH);
  const onHand = { file: null, areas: [], points };
  const judged = Array.from({ length: 6 * 26 }, (_, i) => {
    const departureMs = RUN + i * TEN_MINUTES_MS;
    const passage = simulatePassage(
      biscayPassage(null, { legs: [THROUGH_THE_RAZ], departureMs, polar: CRUISER, onHand }),
    );
    return judgedPassage(passage, judgingForTests(RUN));
  });
  const isGo = judged.map(({ verdict }) => verdict === 'GO');
  const spareMinutes = judged.map(({ leaveByMs, departureTime }) =>
    leaveByMs === undefined ? null : (leaveByMs - departureTime.getTime()) / 60_000,
  );
  const expected = isGo.map((go, i) => {
    if (!go || isGo[i + 3]) return null;
    return (
      10 *
      isGo
        .slice(i + 1, i + 3)
        .concat(false)
        .indexOf(false)
    );
  });
  expect(spareMinutes.slice(0, -3)).toEqual(expected.slice(0, -3));
  expect(spareMinutes).toEqual(expect.arrayContaining([0, 10, 20]));
});
