import * as v from 'valibot';
import { create } from 'zustand';
import { utcDate } from '../../../common/utcTime';
import { cachedValue } from '../../core/store/storedValue';

/** Recommended maximum of requests a day to Copernicus and GEBCO. It isn't enforced. */
export const FISHING_API_DAILY_BUDGET = 2000;

const Counter = v.object({ date: v.string(), count: v.number() });
const saved = cachedValue('brivanta-fishing-api-counter', Counter, { date: '', count: 0 });
const useCounter = create<v.InferOutput<typeof Counter>>()(() => saved.read());

const today = () => utcDate(Date.now());

/** Adds to the day's count of requests. */
export function countFishingApiCall(n = 1): void {
  const { date, count } = saved.read(); // read again, as another window may have counted
  useCounter.setState({ date: today(), count: (date === today() ? count : 0) + n });
  saved.write(useCounter.getState());
}

/** Number of requests made today (UTC). */
export const useFishingApiCount = () => useCounter(({ date, count }) => (date === today() ? count : 0));
