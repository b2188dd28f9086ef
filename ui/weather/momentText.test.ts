/*
 * Checks the words for a UTC day on clocks in several time zones. Each row sets the zone and stops
 * the clock at 20:15 UTC on Thursday 11 June 2026, then passes the result of momentOfDay to
 * momentText. Near UTC a full day is named by its date; the rest of today, or a day far from UTC,
 * becomes a span of hours.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { momentOfDay } from '../core/session/useShown';
import { momentText } from './momentText';

const at = (time: string) => Date.parse(`2026-${time}:00Z`);

// Only Date is replaced, so real timers keep running.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

test.each([
  { zone: 'UTC', day: '06-12T00:00', text: 'Fri 12 Jun — Worst of the day' },
  { zone: 'Europe/Paris', day: '06-12T00:00', text: 'Fri 12 Jun — Worst of the day' },
  { zone: 'Europe/Paris', day: '06-11T00:00', text: 'Worst from Thu 20:00 to Fri 00:00 UTC' }, // today
  { zone: 'America/Los_Angeles', day: '06-12T00:00', text: 'Worst from Thu 17:00 to Fri 17:00 UTC-7' },
  { zone: 'America/Los_Angeles', day: '06-11T00:00', text: 'Worst from Thu 13:00 to Thu 17:00 UTC-7' },
  { zone: 'Pacific/Auckland', day: '06-12T00:00', text: 'Worst from Fri 12:00 to Sat 12:00 UTC+12' },
  { zone: 'Asia/Kolkata', day: '06-12T00:00', text: 'Worst from Fri 05:30 to Sat 05:30 UTC+5:30' },
  // Far ahead, on the day on which summer time ends.
  {
    zone: 'America/Los_Angeles',
    day: '11-01T00:00',
    text: 'Worst from Sat 31 Oct 17:00 UTC-7 to Sun 1 Nov 16:00 UTC-8',
  },
])('on a clock of $zone, the day of $day is "$text"', ({ zone, day, text }) => {
  vi.stubEnv('TZ', zone);
  vi.setSystemTime(at('06-11T20:15'));
  expect(momentText(momentOfDay(at(day), Date.now()), 'en')).toBe(text);
});
