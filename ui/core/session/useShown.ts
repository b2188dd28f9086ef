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
}

/** The days that can be shown without a forecast file, today included. */
const DAYS = 7;

export const utcMidnight = (time: number) => Math.floor(time / DAY_MS) * DAY_MS;

/** The moment that can be shown for a wish: the file's nearest one, or that hour of the nearest of the coming days. */
function nearestMoment(wish: number, { span, steps, today }: Omit<Shown, 'at'>): number {
  if (steps && steps.length > 0) {
    return steps.reduce((best, step) => (Math.abs(step - wish) < Math.abs(best - wish) ? step : best));
  }
  const day = Math.max(today, Math.min(today + (DAYS - 1) * DAY_MS, utcMidnight(wish)));
  return span === 'day' ? day : day + (Math.floor(wish / HOUR_MS) * HOUR_MS - utcMidnight(wish));
}

function shownAtFirst(now = Date.now()): Shown {
  const clock = { span: 'hour', steps: null, today: utcMidnight(now) } as const;
  return { ...clock, at: nearestMoment(now, clock) };
}

/** The moment that everything on the chart shows. */
export const useShown = create<Shown>()(() => shownAtFirst());

/** Everything on the chart goes to that moment, or to the nearest one that there is. */
export const showTime = (at: number, wished: Shown['span'] = 'hour') =>
  useShown.setState(({ steps, today }) => {
    const span = steps ? 'hour' : wished;
    return { span, at: nearestMoment(at, { span, steps, today }) };
  });

/** A forecast file comes into use with its moments, or goes out of it. */
export const showTimesOf = (steps: readonly number[] | null) =>
  useShown.setState(({ at, span, today }) => {
    const clock = { span: steps ? 'hour' : span, steps, today } as const;
    return { ...clock, at: nearestMoment(at, clock) };
  });

/** The chosen moment stays when the day changes; without a file, one that has become yesterday's becomes now. */
export const turnDay = (now: number) =>
  useShown.setState(({ at, steps }) =>
    !steps && at < utcMidnight(now) ? shownAtFirst(now) : { today: utcMidnight(now) },
  );

/** The moment for what speaks of one hour only; null while a whole day is shown. */
export const useShownTime = () => useShown(({ at, span }) => (span === 'hour' ? at : null));
