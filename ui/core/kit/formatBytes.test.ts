/*
 * Checks all four units, including the step from 1023 to 1024 bytes.
 */
import { expect, test } from 'vitest';
import { formatBytes } from './formatBytes';

test('sizes are written in the unit that fits', () => {
  expect([1023, 1024, 1.5 * 1024 ** 2, 2.5 * 1024 ** 3].map(formatBytes)).toEqual([
    '1023 B',
    '1.0 KB',
    '1.5 MB',
    '2.50 GB',
  ]);
});
