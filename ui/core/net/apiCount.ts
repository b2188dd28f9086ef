import * as v from 'valibot';
import { utcDate } from '../../../common/utcTime';
import { cachedValue } from '../store/storedValue';
import { service } from './services';

/** Counts the calls to the weather service, whose free quota is limited by the day. */

/** The weather service's free daily quota. */
export const apiDailyLimit = () => service('openMeteo').callsADay ?? 0;

const saved = cachedValue('brivanta-api-counter', v.object({ date: v.string(), count: v.number() }), {
  date: '',
  count: 0,
});
const listeners = new Set<(count: number) => void>();

const itemsIn = (list: string | null) => (list ? list.split(',').length : 0);

/** Size of the largest ensemble. Each member counts like a model. */
const MAX_MEMBERS = 51;

/** Weight of a seasonal forecast, however many variables it has. */
const SEASONAL_WEIGHT = 5;

/**
 * The number of calls that a request costs at the weather service: 1 for each point, and more for many variables, models or
 * days. It can be a fraction; round it only for display.
 */
export function requestWeight(address: string): number {
  const { searchParams: query, pathname } = new URL(address, 'http://page');
  const points = Math.max(1, itemsIn(query.get('latitude')));
  if (pathname.endsWith('/seasonal')) return SEASONAL_WEIGHT * points;
  const days = Number(query.get('forecast_days') ?? 7) + Number(query.get('past_days') ?? 0);
  const variables =
    itemsIn(query.get('hourly')) + itemsIn(query.get('current')) + itemsIn(query.get('daily'));
  const members = pathname.endsWith('/ensemble') ? MAX_MEMBERS : 1;
  const series = variables * Math.max(1, itemsIn(query.get('models'))) * members;
  return points * Math.max(1, series / 10, ((series / 10) * days) / 14);
}

/** Calls since midnight UTC. */
export function apiCallsToday(): number {
  const { date, count } = saved.read();
  return date === utcDate(Date.now()) ? count : 0;
}

export function countApiCalls(weight: number) {
  if (weight === 0) return;
  const count = apiCallsToday() + weight;
  saved.write({ date: utcDate(Date.now()), count });
  for (const listener of listeners) listener(count);
}

/** Subscribes to the number of today's calls. Returns the unsubscribe function. */
export function onApiCount(listener: (count: number) => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
