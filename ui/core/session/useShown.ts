import { create } from 'zustand';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';

export interface Shown {
  /** The beginning of what is shown, in epoch milliseconds. */
  at: number;
  /** An hour, or a whole UTC day. */
  span: 'hour' | 'day';
  /** The moments of the forecast file in use, earliest first: one of them is shown. Null without a file. */
  steps: readonly number[] | null;
  /** The day that it is: its midnight, UTC. */
  today: number;
  /** No other moment was chosen: what is shown goes on with the clock, hour by hour. */
  followsClock: boolean;
}

/** The days that can be shown without a forecast file, today included. */
const DAYS = 7;

export const utcMidnight = (time: number) => Math.floor(time / DAY_MS) * DAY_MS;

type Clock = Pick<Shown, 'span' | 'steps' | 'today'>;

/** The moment that can be shown for a wish: the file's nearest one, or that hour of the nearest of the coming days. */
function nearestMoment(wish: number, { span, steps, today }: Clock): number {
  if (steps && steps.length > 0) {
    return steps.reduce((best, step) => (Math.abs(step - wish) < Math.abs(best - wish) ? step : best));
  }
  const day = Math.max(today, Math.min(today + (DAYS - 1) * DAY_MS, utcMidnight(wish)));
  return span === 'day' ? day : day + (Math.floor(wish / HOUR_MS) * HOUR_MS - utcMidnight(wish));
}

/** Whoever chooses the present hour wants to see the present, also an hour later. */
function shownFor(wish: number, clock: Clock, now = Date.now()): Shown {
  const at = nearestMoment(wish, clock);
  const present = nearestMoment(now, { ...clock, today: utcMidnight(now) });
  return { ...clock, at, followsClock: clock.span === 'hour' && at === present };
}

const shownNow = (steps: Shown['steps'], now = Date.now()) =>
  shownFor(now, { span: 'hour', steps, today: utcMidnight(now) }, now);

/** The moment that everything on the chart shows. */
export const useShown = create<Shown>()(() => shownNow(null));

/** Everything on the chart goes to that moment, or to the nearest one that there is. */
export const showTime = (at: number, wished: Shown['span'] = 'hour') =>
  useShown.setState(({ steps, today }) => shownFor(at, { span: steps ? 'hour' : wished, steps, today }));

/** A forecast file comes into use with its moments, or goes out of it. */
export const showTimesOf = (steps: readonly number[] | null) =>
  useShown.setState(({ at, span, today, followsClock }) =>
    shownFor(followsClock ? Date.now() : at, { span: steps ? 'hour' : span, steps, today }),
  );

/** A chosen moment stays until it has become yesterday's; a file's stays in any case. */
export const followClock = (now: number) =>
  useShown.setState((shown) => {
    const { at, steps, followsClock } = shown;
    const today = utcMidnight(now);
    const next = followsClock || (!steps && at < today) ? shownNow(steps, now) : { ...shown, today };
    return next.at === at && next.today === shown.today ? shown : next; // no redraw in between
  });

/** The hour that speaks for what is shown: of a whole day its middle. */
export const hourShown = ({ at, span }: Pick<Shown, 'at' | 'span'>) =>
  Math.floor((span === 'day' ? at + DAY_MS / 2 : at) / HOUR_MS) * HOUR_MS;

/** The moment for what speaks of one hour only; null while a whole day is shown. */
export const useShownTime = () => useShown(({ at, span }) => (span === 'hour' ? at : null));
