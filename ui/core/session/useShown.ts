import { create } from 'zustand';
import { HOUR_MS } from '../../../common/utcTime';

/** What the chart shows: an hour, or a whole day. `at` is its beginning, in UTC. */
export interface Shown {
  at: number;
  span: 'hour' | 'day';
}

/** The moment that everything on the chart shows. A forecast file shows its nearest step. */
export const useShown = create<Shown>()(() => ({
  at: Math.floor(Date.now() / HOUR_MS) * HOUR_MS,
  span: 'hour',
}));

export const showTime = (at: number, span: Shown['span'] = 'hour') => useShown.setState({ at, span });
