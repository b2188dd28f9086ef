import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { isNewer, SERVICE_MODEL, type WeatherAge } from './weatherAge';

const at = (hour: number) => Date.UTC(2026, 5, 12) + hour * HOUR_MS;
const run = (hour: number, model?: string): WeatherAge => ({
  source: 'file',
  fetchedAt: at(hour),
  isRunTime: true,
  model,
});
const fetched = (hour: number): WeatherAge => ({ source: 'forecast', fetchedAt: at(hour) });
const download = (hour: number, model: string): WeatherAge => ({
  source: 'file',
  fetchedAt: at(hour),
  model,
});

const coarse = { deg: 0.5, hours: 12 };

test.each<[string, newer: WeatherAge, older: WeatherAge, answer: boolean]>([
  ['fetched while the file is from the newest run of the ECMWF', fetched(19), run(0), false],
  ['fetched when every model has run again since the file', fetched(21), run(0), true],
  ['a run that could be in the fetched forecast', run(0), fetched(6), false],
  ['received by mail the morning after the last fetch', run(24), fetched(8), true],
  ['fetched three hours later', fetched(3.5), fetched(0), true],
  ['fetched for the next place of the way', fetched(2), fetched(0), false],
  ['the next run of the same model', run(6, '7/96'), run(0, '7/96'), true],
  ['the same run in a second file', run(0, '7/96'), run(0, '7/96'), false],
  ['between the steps of a coarse file', { ...run(24, '7/96'), spacing: coarse, between: { spacing: { hours: 12 }, at: [] } }, run(0, '7/96'), false],
  ['near a step of a coarse file', { ...run(24, '7/96'), spacing: coarse }, run(0, '7/96'), true],
  ['between the steps of a file that isn’t coarser', { ...run(24, '7/96'), spacing: coarse, between: { spacing: { hours: 12 }, at: [] } }, { ...run(0, '7/96'), spacing: coarse }, true],
  ['between the steps of a file whose nodes alone are closer', { ...run(24, '7/96'), spacing: coarse, between: { spacing: { hours: 12 }, at: [] } }, { ...run(0, '7/96'), spacing: { deg: 2, hours: 3 } }, false],
  ['another model that runs more often', run(12, '7/96'), run(0, '98/158'), false],
  ['another model of the next day', run(24, '7/96'), run(0, '98/158'), true],
  ['a model that the file doesn’t name', run(6), run(0), false],
  ['fetched hours after a download of the same forecast', fetched(4), download(0, SERVICE_MODEL), true],
  ['fetched hours after a download of one model', fetched(4), download(0, 'ecmwf_ifs025'), false],
])('%s', (_, newer, older, answer) => {
  expect([isNewer(newer, older), isNewer(older, newer)]).toEqual([answer, false]);
}); // biome-ignore format: a table

test('a time noted before the clock was set back is the oldest', () => {
  const clock = { warningsAtMs: at(0) };
  expect(isNewer(fetched(-30), fetched(2), clock)).toBe(true);
  expect(isNewer(fetched(2), fetched(-30), clock)).toBe(false);
  expect(isNewer(run(-20, '7/96'), run(4, '7/96'), clock)).toBe(false); // the clock is behind, but a run's time is in its file
});

test('after the sailor’s refresh, forecasts from before are older, and his file isn’t', () => {
  const clock = { renewedAtMs: at(0) + HOUR_MS / 2 };
  expect(isNewer(fetched(1), fetched(0), clock)).toBe(true);
  expect(isNewer(fetched(1), download(0, SERVICE_MODEL), clock)).toBe(false);
});
