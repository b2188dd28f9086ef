/*
 * Drives the clock through `advanceToDate` and reads the shown hour, day and month back from the
 * stores `useShown` and `useMonth`. Both stores outlive a test, so `open` puts `useShown` back to
 * a known state and lets the faked clock set the shown hour. The tests then choose a time, load a
 * forecast file's times or show a passage, and move the date to see whether the choice or the
 * clock wins.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { setMonth, useMonth } from './useMonth';
import { hoursIn, momentsToShow, showPassage, showTime, showTimesOf, useShown } from './useShown';
import { advanceToDate } from './watchTheDate';

/**
 * The Z makes it UTC, so the expected hours don't depend on the computer's time zone.
 */
const utc = (time: string) => Date.parse(`2026-${time}:00Z`);
const shownTime = () => new Date(useShown.getState().at).toISOString().slice(5, 16);

/** Opens the window at a time: "06-12T09:30". */
function open(time: string) {
  // Must come before `advanceToDate`, which is called without a time here and reads the faked
  // clock.
  vi.setSystemTime(utc(time));
  showTimesOf(null);
  showPassage(null);
  // With `today` at 0, `advanceToDate` takes any date of these tests for a new day.
  useShown.setState({ today: 0, at: 0 });
  advanceToDate();
}

beforeEach(() => {
  // Only `Date` is faked; real timers keep running.
  vi.useFakeTimers({ toFake: ['Date'] });
  open('06-12T09:30');
});

test.each([
  { why: 'three days ahead', chosen: '06-15T06:00', shown: '06-15T06:00' },
  { why: 'beyond the forecast', chosen: '06-25T18:00', shown: '06-18T18:00' },
  { why: 'yesterday', chosen: '06-11T05:00', shown: '06-12T05:00' },
])(
  'a moment $why is shown as $shown: the same hour, on the nearest day of the forecast’s week',
  ({ chosen, shown }) => {
    // Minutes are dropped: 09:30 is shown as 09:00.
    expect(shownTime()).toBe('06-12T09:00');
    showTime(utc(chosen));
    expect(shownTime()).toBe(shown);
  },
);

test('the shown hour follows the clock until another one is chosen, and again once the present hour is chosen', () => {
  advanceToDate(utc('06-12T15:20'));
  expect(shownTime()).toBe('06-12T15:00');
  // `advanceToDate` with an argument leaves the faked clock alone, so it is moved here for the
  // `Date.now()` below.
  vi.setSystemTime(utc('06-12T15:20'));
  showTime(utc('06-12T18:00'));
  advanceToDate(utc('06-12T16:00'));
  expect(shownTime()).toBe('06-12T18:00');
  showTime(Date.now());
  advanceToDate(utc('06-13T00:01'));
  expect(shownTime()).toBe('06-13T00:00');
});

test('with a forecast file, the nearest time that it has is shown', () => {
  // It is 06-12T09:30, later than both times, so the last one is nearest.
  showTimesOf([utc('06-10T06:00'), utc('06-10T09:00')]);
  expect(shownTime()).toBe('06-10T09:00');
  // 07:00 is one hour from 06:00 and two from 09:00. The span stays an hour although a day is
  // asked for.
  showTime(utc('06-10T07:00'), 'day');
  expect(useShown.getState()).toMatchObject({ at: utc('06-10T06:00'), span: 'hour' });
  advanceToDate(utc('06-14T01:00'));
  expect(shownTime()).toBe('06-10T06:00');
});

test.each([
  { why: 'without a forecast file', steps: null, back: '06-12T09:00' },
  { why: 'with a forecast file', steps: [utc('06-12T06:00'), utc('06-12T15:00')], back: '06-12T06:00' },
])('$why, the times of a passage beyond the forecast can be chosen too', ({ steps, back }) => {
  showTimesOf(steps);
  showTime(utc('06-26T18:00')); // departure of a passage that is still being computed
  showPassage({ startMs: utc('06-26T18:00'), endMs: utc('06-30T04:30') });
  expect(shownTime()).toBe('06-26T18:00');
  const moments = momentsToShow(useShown.getState());
  expect(moments.at(-1)).toBeGreaterThanOrEqual(utc('06-30T04:30'));
  // The forecast's week ends on 06-18 and the passage starts on 06-26, so the moments have a gap.
  expect(moments).not.toContain(utc('06-22T12:00')); // between the forecast and the passage
  advanceToDate(utc('06-13T09:30'));
  expect(shownTime()).toBe('06-26T18:00');
  vi.setSystemTime(utc('06-12T09:30'));
  // Without the passage, the clock decides again: 09:30 is 3.5 hours from the file's 06:00 and 5.5
  // from its 15:00.
  showPassage(null);
  expect(shownTime()).toBe(back);
});

test('the chosen moment stays until its day has passed', () => {
  showTime(utc('06-13T06:00'));
  advanceToDate(utc('06-13T00:01'));
  expect(shownTime()).toBe('06-13T06:00');
  advanceToDate(utc('06-14T07:30'));
  expect(shownTime()).toBe('06-14T07:00');
});

test('of today only the hours left count, and the next day follows it', () => {
  const shownDay = () => {
    const { span, from } = useShown.getState();
    return [span, new Date(from).toISOString().slice(5, 13), hoursIn(useShown.getState()).length];
  };
  // Hours 09 to 23 are left of today, which makes 15. At 23:59 one is left, and at midnight the
  // new day has all 24.
  showTime(Date.now(), 'day');
  expect(shownDay()).toEqual(['day', '06-12T09', 15]);
  advanceToDate(utc('06-12T23:59'));
  expect(shownDay()).toEqual(['day', '06-12T23', 1]);
  advanceToDate(utc('06-13T00:00'));
  expect(shownDay()).toEqual(['day', '06-13T00', 24]);
});

test.each([
  { month: 12, next: 1 },
  { month: 7, next: 7 },
])(
  'a window that shows the climate of month $month in December shows that of month $next after New Year',
  ({ month, next }) => {
    open('12-30T12:00');
    // `advanceToDate` compares this with the month of the old date: 12 matches December and moves
    // on to 1, while 7 counts as chosen and stays.
    setMonth(month);
    advanceToDate(Date.UTC(2027, 0, 2));
    expect(useMonth.getState().month).toBe(next);
  },
);
