import { create } from 'zustand';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';

interface ShownPassage {
  startMs: number;
  endMs: number;
  /** Whether it is drawn as a weather-routed passage. If so, the forecast's time controls are shown. */
  isRouted?: boolean;
}

/** An hour, or a UTC day. All times are epoch milliseconds. */
export interface Moment {
  /** Start of the hour or day. */
  at: number;
  span: 'hour' | 'day';
  /** Start of the first hour that counts: of today, the present one. A gale that is over is no reason to stay. */
  from: number;
}

/** The time for which everything on the chart is shown. */
export interface Shown extends Moment {
  /** Time steps of the forecast file in use, earliest first. Null without a file. */
  steps: readonly number[] | null;
  /** The passage on the chart; null without one. Its days can be chosen too, however far ahead. */
  passage: ShownPassage | null;
  /**
   * The time that was requested. `at` is the nearest available one. If a passage makes the requested time available later, the
   * chart then shows it.
   */
  requestedMs: number;
  /** Midnight UTC of the current day. */
  today: number;
  /** Whether the current hour is shown, and each next hour when it begins. False once the sailor chooses another time. */
  followsClock: boolean;
}

/** Number of days that can be chosen without a forecast file, today included. */
const DAYS = 7;

/** Start of the UTC day that contains a time. */
export const utcMidnight = (timeMs: number) => Math.floor(timeMs / DAY_MS) * DAY_MS;

/** What determines which times can be chosen. */
type AvailableTimes = Pick<Shown, 'span' | 'steps' | 'today' | 'passage'>;

const startOfHour = (timeMs: number) => Math.floor(timeMs / HOUR_MS) * HOUR_MS;

/** The hour that begins at a time. */
export const momentOfHour = (at: number): Moment => ({ at, span: 'hour', from: at });

/** The UTC day that contains a time: of today only the hours left. */
export function momentOfDay(timeMs: number, nowMs: number): Moment {
  const at = utcMidnight(timeMs);
  return { at, span: 'day', from: at === utcMidnight(nowMs) ? startOfHour(nowMs) : at };
}

/** The start times of all hours that count. There is always one. */
export const hoursIn = ({ at, span, from }: Moment): number[] =>
  span === 'hour'
    ? [from]
    : Array.from({ length: (at + DAY_MS - from) / HOUR_MS }, (_, hour) => from + hour * HOUR_MS);

/**
 * Maximum time step for the days of a passage after the end of the forecast. The steps of the forecast itself can be longer.
 */
const COARSEST_MS = 3 * HOUR_MS;

/** The times of a passage after the end of the forecast. A gap between forecast and passage has no times. */
function momentsAfter(lastMs: number, passage: ShownPassage | null, everyMs: number): number[] {
  if (!passage) return [];
  const first = Math.max((Math.floor(lastMs / everyMs) + 1) * everyMs, utcMidnight(passage.startMs));
  const count = Math.max(0, Math.ceil((passage.endMs - first) / everyMs) + 1);
  return Array.from({ length: count }, (_, i) => first + i * everyMs);
}

/** All times that can be chosen: the steps of a file or the hours of the coming week, then those of a later passage. */
export function momentsToShow({ steps, today, passage }: Omit<AvailableTimes, 'span'>): readonly number[] {
  if (steps && steps.length > 0) {
    const [before = 0, last = 0] = steps.slice(-2);
    const everyMs = Math.max(HOUR_MS, Math.min(COARSEST_MS, last - before));
    return [...steps, ...momentsAfter(last, passage, everyMs)];
  }
  const week = Array.from({ length: (DAYS * DAY_MS) / HOUR_MS }, (_, hour) => today + hour * HOUR_MS);
  const wholeDays = passage && { ...passage, endMs: utcMidnight(passage.endMs) + DAY_MS - HOUR_MS };
  return [...week, ...momentsAfter(week.at(-1) ?? today, wholeDays, HOUR_MS)];
}

/** The days that can be chosen without a forecast file, as ranges: the coming week, and the passage. */
function daysToShow({ today, passage }: AvailableTimes): [first: number, last: number][] {
  const week: [number, number] = [today, today + (DAYS - 1) * DAY_MS];
  if (!passage) return [week];
  return [week, [Math.max(today, utcMidnight(passage.startMs)), utcMidnight(passage.endMs)]];
}

/** The available time nearest to the requested one: a step of the file, else the same hour on the nearest day. */
function nearestMoment(requestedMs: number, available: AvailableTimes): number {
  const { span, steps, today } = available;
  if (steps && steps.length > 0) {
    return momentsToShow(available).reduce((best, step) =>
      Math.abs(step - requestedMs) < Math.abs(best - requestedMs) ? step : best,
    );
  }
  const requestedDay = utcMidnight(requestedMs);
  const day = daysToShow(available)
    .map(([first, last]) => Math.max(first, Math.min(last, requestedDay)))
    .reduce(
      (best, each) => (Math.abs(each - requestedDay) < Math.abs(best - requestedDay) ? each : best),
      today,
    );
  return span === 'day' ? day : day + startOfHour(requestedMs) - requestedDay;
}

/** The state after a time was chosen. Choosing the current hour makes it follow the clock again. */
function shownFor(requestedMs: number, available: AvailableTimes, now = Date.now()): Shown {
  const at = nearestMoment(requestedMs, available);
  const present = nearestMoment(now, { ...available, today: utcMidnight(now) });
  const moment = available.span === 'day' ? momentOfDay(at, now) : momentOfHour(at);
  return {
    ...available,
    ...moment,
    requestedMs,
    followsClock: available.span === 'hour' && at === present,
  };
}

const shownNow = ({ steps, passage }: Pick<AvailableTimes, 'steps' | 'passage'>, now = Date.now()) =>
  shownFor(now, { span: 'hour', steps, passage, today: utcMidnight(now) }, now);

/** The time for which all layers of the chart are drawn. */
export const useShown = create<Shown>()(() => shownNow({ steps: null, passage: null }));

/** Shows a time on the chart, or the nearest one that is available. */
export const showTime = (timeMs: number, span: Shown['span'] = 'hour') =>
  useShown.setState(({ steps, today, passage }) =>
    shownFor(timeMs, { span: steps ? 'hour' : span, steps, today, passage }),
  );

/** Sets the time steps of the forecast file in use; null when none is in use any more. */
export const showTimesOf = (steps: readonly number[] | null) =>
  useShown.setState(({ at, span, today, passage, followsClock }) =>
    shownFor(followsClock ? Date.now() : at, { span: steps ? 'hour' : span, steps, today, passage }),
  );

/** Whether a time lies within the forecast or the passage, and not in a gap between them or after both. */
function isAvailable(timeMs: number, available: AvailableTimes): boolean {
  const endOf = (moments: readonly number[]) => (moments.at(-1) ?? 0) + HOUR_MS;
  if (timeMs < endOf(momentsToShow({ ...available, passage: null }))) return true;
  const { passage } = available;
  return (
    passage !== null && timeMs >= utcMidnight(passage.startMs) && timeMs < endOf(momentsToShow(available))
  );
}

/** Sets the passage on the chart, or null. If the shown time was only available with the old one, the current hour is shown. */
export const showPassage = (passage: ShownPassage | null) =>
  useShown.setState((shown) => {
    const { at, requestedMs, span, steps, today } = shown;
    if (passage === shown.passage) return shown;
    const available = { span, steps, today, passage };
    if (isAvailable(requestedMs, available)) return shownFor(requestedMs, available);
    return isAvailable(at, available) ? { ...shown, passage } : shownNow(available);
  });

/**
 * Shows the current hour if the chart follows the clock, or if the chosen time is on a past day and no forecast file is in use. A whole day
 * is followed by the next one.
 */
export const advanceShownTime = (now: number) =>
  useShown.setState((shown) => {
    const { at, span, from, steps, passage, followsClock } = shown;
    const today = utcMidnight(now);
    const hasPassed = !steps && at < today;
    const next =
      followsClock || hasPassed
        ? shownFor(now, { span, steps, passage, today }, now)
        : { ...shown, today, from: span === 'day' ? momentOfDay(at, now).from : from };
    const isSame = next.at === at && next.from === from && next.today === shown.today;
    return isSame ? shown : next; // the same record causes no redraw
  });

/** The shown hour. Of a whole day noon UTC, or the present hour once that has passed. */
export const hourShown = ({ at, span, from }: Moment) =>
  startOfHour(span === 'day' ? Math.max(at + DAY_MS / 2, from) : at);

/** The shown hour; null when a whole day is shown. */
export const useShownTime = () => useShown(({ at, span }) => (span === 'hour' ? at : null));
