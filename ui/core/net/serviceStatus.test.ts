import { expect, test, vi } from 'vitest';
import {
  clearServiceError,
  clearServiceErrors,
  listServiceErrors,
  reportServiceError,
  subscribeServiceErrors,
} from './serviceStatus';

test('a failing service keeps its position in the list, and its first message for a minute', () => {
  vi.useFakeTimers({ now: 1_000_000 });
  const changed = vi.fn();
  const stop = subscribeServiceErrors(changed);
  const messages = () => listServiceErrors().map(({ message }) => message);
  reportServiceError('a', 'A', 'first');
  reportServiceError('b', 'B', 'other');
  vi.advanceTimersByTime(30_000);
  reportServiceError('a', 'A', 'second');
  expect(messages()).toEqual(['first', 'other']);
  vi.advanceTimersByTime(31_000);
  reportServiceError('a', 'A', 'third');
  expect(messages()).toEqual(['third', 'other']);
  expect(changed).toHaveBeenCalledTimes(3);
  clearServiceError('a');
  clearServiceError('a');
  expect(changed).toHaveBeenCalledTimes(4);
  reportServiceError('a', 'A', 'fourth');
  expect(messages()).toEqual(['other', 'fourth']);
  clearServiceErrors();
  expect(listServiceErrors()).toEqual([]);
  stop();
  vi.useRealTimers();
});
