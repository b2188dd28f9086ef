import 'fake-indexeddb/auto';
import { expect, test } from 'vitest';
import { DAY_MS } from '../../../common/utcTime';
import { getEnrichment, setEnrichment } from './enrichments';

const LONG = 'Sea bass take live sand eels at dusk, near rocks and in surf.';

test('texts written at the same time are all kept, for thirty days; what broke off isn’t', async () => {
  const now = Date.parse('2026-12-24T12:00Z');
  await Promise.all([
    setEnrichment(1, 'en', LONG, now),
    setEnrichment(1, 'fr', `${LONG} (fr)`, now),
    setEnrichment(2, 'en', LONG.slice(0, 49), now),
  ]);
  expect(await getEnrichment(1, 'en', now)).toBe(LONG);
  expect(await getEnrichment(1, 'fr', now)).toBe(`${LONG} (fr)`);
  expect(await getEnrichment(2, 'en', now)).toBeNull();
  expect(await getEnrichment(1, 'en', now + 31 * DAY_MS)).toBeNull();
});
