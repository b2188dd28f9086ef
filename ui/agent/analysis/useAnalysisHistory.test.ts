/*
 * Checks withoutAdvice on a mixed text: the last line is all advice, so just the line break before
 * it remains.
 */
import { expect, test } from 'vitest';
import { withoutAdvice } from './useAnalysisHistory';

test('a saved analysis is shown without its recommendations, which were for the weather of its time', () => {
  const text =
    '## Recommendation\nA low passes north. **GO** at once. It is safe to leave.\n- **ATTENTE** jusqu’à lundi';
  expect(withoutAdvice(text)).toBe('## Recommendation\nA low passes north.\n');
});
