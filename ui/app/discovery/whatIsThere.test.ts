/*
 * Checks, against the features that are really registered, which action a label leads to first,
 * depending on the labels named beside it.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { findFeatures } from '../foundFeatures';

beforeAll(async () => {
  vi.stubGlobal('document', { querySelectorAll: () => [] });
  await findFeatures();
});

test.each([
  { name: 'Routes', beside: [], shows: 'TAB route' },
  { name: 'Weather', beside: ['Routes'], shows: 'TAB route/weather' },
  { name: 'Weather', beside: ['Stats'], shows: 'TAB route/stats/weather' },
  { name: 'Weather', beside: ['Routes', 'Overlays'], shows: undefined },
  { name: 'Isobares', beside: ['Calques'], shows: 'OVERLAY showIsobars' },
  { name: 'Forecast', beside: [], shows: 'OVERLAY showForecast' },
  { name: 'Use as my route', beside: [], shows: undefined },
])('"$name" beside $beside shows $shows', async ({ name, beside, shows }) => {
  // Imported only now, because `features.ts` builds its lists while it loads and `foundFeatures`
  // must be filled by then.
  const { actionsFor } = await import('./whatIsThere');
  const [action] = actionsFor(name, [name, ...beside]);
  // Without an action this is undefined, which the rows with `shows: undefined` expect.
  expect(action && `${action.type} ${action.param}`).toBe(shows);
});
