import * as v from 'valibot';
import { utcDate } from '../../../common/utcTime';
import { cachedValue } from '../store/storedValue';
import { service } from './services';

/** The weather service gives so much away each day. */
export const apiDailyLimit = () => service('openMeteo').callsADay ?? 0;

const saved = cachedValue('brivanta-api-counter', v.object({ date: v.string(), count: v.number() }), {
  date: '',
  count: 0,
});
const listeners = new Set<(count: number) => void>();

const items = (list: string | null) => (list ? list.split(',').length : 0);

/** Each member of an ensemble counts like a model. */
const MOST_MEMBERS = 51;

/** A seasonal forecast counts for so many, whatever is asked of it. */
const SEASONAL_WEIGHT = 5;

/**
 * What the weather service counts for a request: each point 1, and more for over ten series or two weeks. Requests
 * can count fractions; round them only for display.
 */
export function requestWeight(address: string): number {
  const { searchParams: query, pathname } = new URL(address, 'http://page');
  if (pathname.endsWith('/seasonal')) return SEASONAL_WEIGHT * Math.max(1, items(query.get('latitude')));
  const days = Number(query.get('forecast_days') ?? 7) + Number(query.get('past_days') ?? 0);
  const variables = items(query.get('hourly')) + items(query.get('current')) + items(query.get('daily'));
  const runs = Math.max(1, items(query.get('models'))) * (pathname.endsWith('/ensemble') ? MOST_MEMBERS : 1);
  const tens = (variables * runs) / 10;
  return Math.max(1, items(query.get('latitude'))) * Math.max(1, tens, (tens * days) / 14);
}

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

export function onApiCount(listener: (count: number) => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
