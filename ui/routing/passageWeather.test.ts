import { expect, test } from 'vitest';
import { HOUR_MS } from '../../common/utcTime';
import { ensureLandLoaded } from '../geo/land/loadLand';
import { type Legs, passageWeather } from './passageWeather';

const START = Date.UTC(2026, 5, 1);
const [start, goal] = [
  { lat: -34, lng: 152 },
  { lat: -43, lng: 148.5 },
];
/** Waypoint of the longer way, outside the GRIB file's area. */
const farRound = { lat: -43, lng: 165 };

test('a GRIB file is used if it covers one of the ways by water, and the other ways are left out', async () => {
  await ensureLandLoaded();
  const grid = { rows: 15, columns: 14, firstLat: -45, firstLng: 145, latStep: 1, lngStep: 1 };
  const field = () => new Float32Array(grid.rows * grid.columns).fill(7);
  const timeSteps = [0, 24].map((forecastHour) => ({
    referenceTime: START,
    forecastHour,
    grid,
    fields: { windU: field(), windV: field() },
  }));
  const weatherOn = (legs: Legs) =>
    passageWeather(
      {
        legs,
        gribFile: { filename: 'a.grb', timeSteps, parameters: [] },
        departure: START,
        hours: 100,
        now: START - 300 * HOUR_MS, // too early for a forecast of the passage
      },
      new AbortController().signal,
      () => {},
    );
  const [direct, round] = [
    [start, goal],
    [start, farRound, goal],
  ];
  expect(await weatherOn([[round, direct]])).toMatchObject({ source: 'grib', legs: [[direct]] });
  expect(await weatherOn([[round]])).toMatchObject({ source: 'climatology', fileLeftOut: 'gribLeftOut' });
});
