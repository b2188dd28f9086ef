import { afterEach, expect, test, vi } from 'vitest';
import { localTime, onThisClock } from './clock';

afterEach(() => vi.unstubAllEnvs());

test.each([
  { zone: 'Europe/Paris', at: '2026-12-24T23:10Z', text: '00:10 UTC+1', beside: 'Fri 00:10 UTC+1' },
  { zone: 'Europe/Paris', at: '2026-07-01T02:10Z', text: '04:10 UTC+2', beside: 'Wed 04:10 UTC+2' },
  { zone: 'America/St_Johns', at: '2026-12-24T02:10Z', text: '22:40 UTC-3:30', beside: 'Wed 22:40 UTC-3:30' },
  { zone: 'UTC', at: '2026-12-24T02:10Z', text: '02:10 UTC', beside: null },
])('a clock in $zone says $text', ({ zone, at, text, beside }) => {
  vi.stubEnv('TZ', zone);
  expect(localTime(Date.parse(at), undefined, 'en')).toBe(text);
  expect(onThisClock(Date.parse(at))).toBe(beside);
});
