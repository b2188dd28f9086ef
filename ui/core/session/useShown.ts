import { create } from 'zustand';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';

export interface Shown {
  /** The beginning of what is shown, in epoch milliseconds. */
  at: number;
  /** An hour, or a whole UTC day. */
  span: 'hour' | 'day';
  /** The moments of the forecast file in use, earliest first: one of them is shown. Null without a file. */
  steps: readonly number[] | null;
  /** When the passage ends that is shown; null without one. The moments go on as far as she sails. */
  passageEndMs: number | null;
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

type Clock = Pick<Shown, 'span' | 'steps' | 'today' | 'passageEndMs'>;

const hourOf = (time: number) => Math.floor(time / HOUR_MS) * HOUR_MS;

/** The midnight of the last day that can be shown without a forecast file. */
const lastDay = ({ today, passageEndMs }: Pick<Clock, 'today' | 'passageEndMs'>) =>
  Math.max(today + (DAYS - 1) * DAY_MS, utcMidnight(passageEndMs ?? 0));

/** So that the days after a coarse file aren't much wider than its own. */
const COARSEST_MS = 3 * HOUR_MS;

/** What follows the steps of a file, until the passage has ended. */
function momentsAfter(steps: readonly number[], passageEndMs: number | null): number[] {
  const [before = 0, last = 0] = steps.slice(-2);
  const everyMs = Math.max(HOUR_MS, Math.min(COARSEST_MS, last - before));
  const first = (Math.floor(last / everyMs) + 1) * everyMs;
  const count = Math.max(0, Math.ceil(((passageEndMs ?? 0) - first) / everyMs) + 1);
  return Array.from({ length: count }, (_, i) => first + i * everyMs);
}

/** All moments that can be shown: the steps of a file, or the hours of the coming week, and those of a longer passage. */
export function momentsToShow(clock: Omit<Clock, 'span'>): readonly number[] {
  const { steps, today, passageEndMs } = clock;
  if (steps && steps.length > 0) return [...steps, ...momentsAfter(steps, passageEndMs)];
  const hours = (lastDay(clock) + DAY_MS - today) / HOUR_MS;
  return Array.from({ length: hours }, (_, hour) => today + hour * HOUR_MS);
}

/** The moment that can be shown for a wish: the file's nearest one, or that hour of the nearest of the days. */
function nearestMoment(wish: number, clock: Clock): number {
  const { span, steps, today } = clock;
  if (steps && steps.length > 0) {
    return momentsToShow(clock).reduce((best, step) =>
      Math.abs(step - wish) < Math.abs(best - wish) ? step : best,
    );
  }
  const day = Math.max(today, Math.min(lastDay(clock), utcMidnight(wish)));
  return span === 'day' ? day : day + hourOf(wish) - utcMidnight(wish);
}

/** Whoever chooses the present hour wants to see the present, also an hour later. */
function shownFor(wish: number, clock: Clock, now = Date.now()): Shown {
  const at = nearestMoment(wish, clock);
  const present = nearestMoment(now, { ...clock, today: utcMidnight(now) });
  return { ...clock, at, wish, followsClock: clock.span === 'hour' && at === present };
}

const shownNow = ({ steps, passageEndMs }: Pick<Clock, 'steps' | 'passageEndMs'>, now = Date.now()) =>
  shownFor(now, { span: 'hour', steps, passageEndMs, today: utcMidnight(now) }, now);

/** The moment that everything on the chart shows. */
export const useShown = create<Shown>()(() => shownNow({ steps: null, passageEndMs: null }));

/** Everything on the chart goes to that moment, or to the nearest one that there is. */
export const showTime = (at: number, wished: Shown['span'] = 'hour') =>
  useShown.setState(({ steps, today, passageEndMs }) =>
    shownFor(at, { span: steps ? 'hour' : wished, steps, today, passageEndMs }),
  );

/** A forecast file comes into use with its moments, or goes out of it. */
export const showTimesOf = (steps: readonly number[] | null) =>
  useShown.setState(({ at, span, today, passageEndMs, followsClock }) =>
    shownFor(followsClock ? Date.now() : at, { span: steps ? 'hour' : span, steps, today, passageEndMs }),
  );

/** A passage is shown that ends then, or none any more. A moment that only a passage reached goes with it. */
export const showPassageUntil = (passageEndMs: number | null) =>
  useShown.setState((shown) => {
    const { at, wish, span, steps, today } = shown;
    if (passageEndMs === shown.passageEndMs) return shown;
    const clock = { span, steps, today, passageEndMs };
    const last = (momentsToShow(clock).at(-1) ?? at) + HOUR_MS;
    if (wish < last) return shownFor(wish, clock);
    return at < last ? { ...shown, passageEndMs } : shownNow(clock);
  });

/** A chosen moment stays until it has become yesterday's; a file's stays in any case. */
export const followClock = (now: number) =>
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
