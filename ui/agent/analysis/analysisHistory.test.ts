/*
 * Checks that withoutAdvice drops sentences of advice, English or French, and keeps the heading
 * and the weather.
 */
import { expect, test } from 'vitest';
import { withoutAdvice } from './analysisHistory';

test('a kept analysis tells what was, and no longer what to do', () => {
  const text =
    '## Recommendation\nA low passes north. **GO** at once. It is safe to leave.\n- **ATTENTE** jusqu’à lundi';
  expect(withoutAdvice(text)).toBe('## Recommendation\nA low passes north.\n');
});
