import { create } from 'zustand';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';

interface ShownPassage {
  startMs: number;
  endMs: number;
  /** Routed through the weather, and drawn so: the sailor wants to see it hour by hour. */
  isRouted?: boolean;
}

export interface Shown {
  /** The beginning of what is shown, in epoch milliseconds. */
  at: number;
  /** An hour, or a whole UTC day. */
  span: 'hour' | 'day';
  /** The moments of the forecast file in use, earliest first: one of them is shown. Null without a file. */
  steps: readonly number[] | null;
  /** The passage that is shown; null without one. Its days can be shown too, however far ahead. */
  passage: ShownPassage | null;
  /** The moment that was asked for. It is shown as soon as a passage reaches it. */
  wish: number;
  /** The day that it is: its midnight, UTC. */
  today: number;
  /** No other moment was chosen: what is shown goes on with the clock, hour by hour. */
  followsClock: boolean;
}

/** The days that can be shown without a forecast file, today included. */
const DAYS = 7;

export const utcMidnight = (time: number) => Math.floor(time / DAY_MS) * DAY_MS;

type Clock = Pick<Shown, 'span' | 'steps' | 'today' | 'passage'>;

const hourOf = (time: number) => Math.floor(time / HOUR_MS) * HOUR_MS;

/** So that the days after a coarse file aren't much wider than its own. */
const COARSEST_MS = 3 * HOUR_MS;

/** The moments of a passage that come after those of the forecast. What lies between them isn't shown. */
function momentsAfter(last: number, passage: ShownPassage | null, everyMs: number): number[] {
  if (!passage) return [];
  const first = Math.max((Math.floor(last / everyMs) + 1) * everyMs, utcMidnight(passage.startMs));
  const count = Math.max(0, Math.ceil((passage.endMs - first) / everyMs) + 1);
  return Array.from({ length: count }, (_, i) => first + i * everyMs);
}

/** All moments that can be shown: the steps of a file or the hours of the coming week, and those of a later passage. */
export function momentsToShow({ steps, today, passage }: Omit<Clock, 'span'>): readonly number[] {
  if (steps && steps.length > 0) {
    const [before = 0, last = 0] = steps.slice(-2);
    const everyMs = Math.max(HOUR_MS, Math.min(COARSEST_MS, last - before));
    return [...steps, ...momentsAfter(last, passage, everyMs)];
  }
  const week = Array.from({ length: (DAYS * DAY_MS) / HOUR_MS }, (_, hour) => today + hour * HOUR_MS);
  const wholeDays = passage && { ...passage, endMs: utcMidnight(passage.endMs) + DAY_MS - HOUR_MS };
  return [...week, ...momentsAfter(week.at(-1) ?? today, wholeDays, HOUR_MS)];
}

/** The first and last of the days without a forecast file: the coming week, and the passage. */
function daysToShow({ today, passage }: Clock): [first: number, last: number][] {
  const week: [number, number] = [today, today + (DAYS - 1) * DAY_MS];
  if (!passage) return [week];
  return [week, [Math.max(today, utcMidnight(passage.startMs)), utcMidnight(passage.endMs)]];
}

/** The moment that can be shown for a wish: the file's nearest one, or that hour of the nearest of the days. */
function nearestMoment(wish: number, clock: Clock): number {
  const { span, steps, today } = clock;
  if (steps && steps.length > 0) {
    return momentsToShow(clock).reduce((best, step) =>
      Math.abs(step - wish) < Math.abs(best - wish) ? step : best,
    );
  }
  const wishedDay = utcMidnight(wish);
  const day = daysToShow(clock)
    .map(([first, last]) => Math.max(first, Math.min(last, wishedDay)))
    .reduce((best, each) => (Math.abs(each - wishedDay) < Math.abs(best - wishedDay) ? each : best), today);
  return span === 'day' ? day : day + hourOf(wish) - wishedDay;
}

/** Whoever chooses the present hour wants to see the present, also an hour later. */
function shownFor(wish: number, clock: Clock, now = Date.now()): Shown {
  const at = nearestMoment(wish, clock);
  const present = nearestMoment(now, { ...clock, today: utcMidnight(now) });
  return { ...clock, at, wish, followsClock: clock.span === 'hour' && at === present };
}

const shownNow = ({ steps, passage }: Pick<Clock, 'steps' | 'passage'>, now = Date.now()) =>
  shownFor(now, { span: 'hour', steps, passage, today: utcMidnight(now) }, now);

/** The moment that everything on the chart shows. */
export const useShown = create<Shown>()(() => shownNow({ steps: null, passage: null }));

/** Everything on the chart goes to that moment, or to the nearest one that there is. */
export const showTime = (at: number, wished: Shown['span'] = 'hour') =>
  useShown.setState(({ steps, today, passage }) =>
    shownFor(at, { span: steps ? 'hour' : wished, steps, today, passage }),
  );

/** A forecast file comes into use with its moments, or goes out of it. */
export const showTimesOf = (steps: readonly number[] | null) =>
  useShown.setState(({ at, span, today, passage, followsClock }) =>
    shownFor(followsClock ? Date.now() : at, { span: steps ? 'hour' : span, steps, today, passage }),
  );

/** Whether a moment lies in the forecast's time or the passage's, not between them or beyond. */
function isReached(timeMs: number, clock: Clock): boolean {
  const endOf = (moments: readonly number[]) => (moments.at(-1) ?? 0) + HOUR_MS;
  if (timeMs < endOf(momentsToShow({ ...clock, passage: null }))) return true;
  const { passage } = clock;
  return passage !== null && timeMs >= utcMidnight(passage.startMs) && timeMs < endOf(momentsToShow(clock));
}

/** A passage is shown, or none any more. A moment that only a passage reached goes with it. */
export const showPassage = (passage: ShownPassage | null) =>
  useShown.setState((shown) => {
    const { at, wish, span, steps, today } = shown;
    if (passage === shown.passage) return shown;
    const clock = { span, steps, today, passage };
    if (isReached(wish, clock)) return shownFor(wish, clock);
    return isReached(at, clock) ? { ...shown, passage } : shownNow(clock);
  });

/** A chosen moment stays until it has become yesterday's; a file's stays in any case. */
export const advanceShownTime = (now: number) =>
  useShown.setState((shown) => {
    const { at, steps, followsClock } = shown;
    const today = utcMidnight(now);
    const next = followsClock || (!steps && at < today) ? shownNow(shown, now) : { ...shown, today };
    return next.at === at && next.today === shown.today ? shown : next; // no redraw in between
  });

/** The hour that speaks for what is shown: of a whole day its middle. */
export const hourShown = ({ at, span }: Pick<Shown, 'at' | 'span'>) =>
  hourOf(span === 'day' ? at + DAY_MS / 2 : at);

/** The moment for what speaks of one hour only; null while a whole day is shown. */
export const useShownTime = () => useShown(({ at, span }) => (span === 'hour' ? at : null));
