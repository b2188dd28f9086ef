/*
 * Checks which polar is selected after a start with given stored values, and that replacing or
 * resetting a polar can be undone. Each test fills a stubbed storage, then loads the store afresh
 * through `start`. The name of the active polar serves as the result, because it shows that the
 * choice and the list of polars agree.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';
import { BUILTIN_POLARS } from './builtinPolars';
import { learnPolarFromCrossing } from './learning/learnPolar';
import type { Polar } from './polar';

const [, racer] = BUILTIN_POLARS as [Polar, Polar];
/**
 * Halved speeds make this polar differ from `racer`. With equal speeds `importOrcPolar` would
 * return before it offers an undo.
 */
const custom: Polar = {
  ...racer,
  name: 'Étoile',
  speeds: racer.speeds.map((row) => row.map((kn) => kn / 2)),
};
const entry = { heading: 90, speedKts: 6, windSpeed: 12, windDir: 0, speedThroughWater: 8, waveHeight: 0 };
const learned = learnPolarFromCrossing({ sessionId: 's', entries: [entry] }, racer, null, 0);

beforeEach(() => {
  stubStorage();
  // The store reads the storage once, when its module is loaded, so without this a test would
  // inherit the state of the one before.
  vi.resetModules();
});

async function start(stored: Record<string, unknown>) {
  // Must come before the import below, which reads these values. Strings are stored bare because
  // the choice is plain text, not JSON.
  for (const [key, value] of Object.entries(stored))
    localStorage.setItem(`brivanta-${key}`, typeof value === 'string' ? value : JSON.stringify(value));
  const { usePolarSelection, activePolar } = await import('./usePolarSelection');
  return { store: usePolarSelection, chosen: () => activePolar(usePolarSelection.getState())?.name };
}

const storedPolars = { 'custom-polar': custom, 'learned-polar': learned };

// Index 4 is the first after four built-in polars: the custom one, or the learned one if there is
// no custom one. A choice that isn't in the list gives index -1, hence no polar.
test.each([
  { text: '', stored: {}, name: 'no polar' },
  // Earlier versions stored an index: the built-in polars come first, then the custom and the learned one.
  { text: '-1', stored: storedPolars, name: 'no polar' },
  { text: '1', stored: {}, name: racer.name },
  { text: '4', stored: storedPolars, name: 'Étoile' },
  { text: '4', stored: { 'learned-polar': learned }, name: `${racer.name} (AI Learned)` },
  { text: 'learned', stored: storedPolars, name: `${racer.name} (AI Learned)` },
  { text: 'custom', stored: {}, name: 'no polar' },
])('the stored choice $text selects $name', async ({ text, stored, name }) => {
  const { chosen } = await start({ ...stored, ...(text && { 'selected-polar': text }) });
  expect(chosen() ?? 'no polar').toBe(name);
});

test('replacing or resetting a polar can be undone; after a reset the base polar is selected', async () => {
  const { store, chosen } = await start({ ...storedPolars, 'selected-polar': 'learned' });
  // Imported only after `start`, to share the module instances of the store under test.
  const { resetLearnedPolar } = await import('./learning/learnFromCrossing');
  const { undoLast } = await import('../../core/kit/undo');
  const bringBack = resetLearnedPolar();
  expect(chosen()).toBe(racer.name);
  expect(bringBack()).toBe(true);
  expect(chosen()).toBe(`${racer.name} (AI Learned)`);

  store.getState().importOrcPolar({ ...racer, name: 'Another' });
  expect(chosen()).toBe('Another');
  expect(undoLast()).toBe(true);
  expect(chosen()).toBe(`${racer.name} (AI Learned)`);
  // The selected name shows only the learned polar, so the restored custom one is checked
  // separately.
  expect(store.getState().customPolar?.name).toBe('Étoile');
});
