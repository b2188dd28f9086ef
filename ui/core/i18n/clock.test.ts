/*
 * Checks a time in the computer's own zone, with its UTC offset and beside a UTC field, for zones
 * ahead of, behind and at UTC.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { localTime, onThisClock } from './clock';

// Puts `TZ` back, so that no row's zone reaches another test.
afterEach(() => vi.unstubAllEnvs());

test.each([
  { zone: 'Europe/Paris', time: '2026-12-24T23:10Z', text: '00:10 UTC+1', besideUtc: 'Fri 00:10 UTC+1' },
  { zone: 'Europe/Paris', time: '2026-07-01T02:10Z', text: '04:10 UTC+2', besideUtc: 'Wed 04:10 UTC+2' },
  {
    zone: 'America/St_Johns',
    time: '2026-12-24T02:10Z',
    text: '22:40 UTC-3:30',
    besideUtc: 'Wed 22:40 UTC-3:30',
  },
  { zone: 'UTC', time: '2026-12-24T02:10Z', text: '02:10 UTC', besideUtc: null },
])('$time in the zone $zone is $text', ({ zone, time, text, besideUtc }) => {
  vi.stubEnv('TZ', zone);
  expect(localTime(Date.parse(time), undefined, 'en')).toBe(text);
  // 23:10Z on Thursday is 00:10 on Friday in Paris, hence the weekday.
  expect(onThisClock(Date.parse(time))).toBe(besideUtc);
});
