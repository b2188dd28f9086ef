/*
 * Plays through program starts on a stubbed storage, where each call of `keepOverlays` stands for
 * a start. The store outlives a single test, so each one calls `keepOverlays` before it reads
 * anything, which replaces the state left behind.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../store/storageForTests';
import { DEFAULT_OVERLAY_SETTINGS, keepOverlays, replaceOverlays, setOverlay, useOverlays } from './overlays';

afterEach(() => vi.unstubAllGlobals());

/** The keys of the switches that are on. */
const keysOn = (overlays: object) => Object.entries(overlays).flatMap(([key, value]) => (value ? key : []));

test('a start restores the switches, gives new ones their default, and turns the split screen off', () => {
  // `showFromTomorrow` is a switch of a later version.
  const stored = { showWindRoses: false, showAIS: true, showSplitScreen: true, showFromTomorrow: true };
  // `'yes'` is no boolean, so the schema drops it and `showOwnShip` gets its default, on.
  stubStorage().set('brivanta-overlays', JSON.stringify({ ...stored, showOwnShip: 'yes' }));
  keepOverlays();
  const onByDefault = ['showOwnShip', 'showClimateIndices'];
  const restored = ['showAIS', 'showFromTomorrow'];
  expect(keysOn(useOverlays.getState()).sort()).toEqual([...restored, ...onByDefault].sort());
});

test('neither a preset nor a restored backup turns the collision watch off', () => {
  const storage = stubStorage();
  const isOn = () => useOverlays.getState().showCPATCPA;
  storage.set('brivanta-overlays', JSON.stringify({ showCPATCPA: true }));
  const close = keepOverlays();
  replaceOverlays({ ...DEFAULT_OVERLAY_SETTINGS, showAIS: true });
  expect([isOn(), useOverlays.getState().showAIS]).toEqual([true, true]);
  close();
  // Only the general switches are overwritten. The first start has copied the watch to its own
  // key, which is read after them and wins.
  storage.set('brivanta-overlays', JSON.stringify({ showCPATCPA: false }));
  keepOverlays();
  expect(isOn()).toBe(true);
  setOverlay('showCPATCPA', false);
  keepOverlays();
  expect(isOn()).toBe(false);
});

test('a layer switched in this window doesn’t turn off the collision watch of another one for the next start', () => {
  const storage = stubStorage();
  keepOverlays();
  storage.set('brivanta-watches', '{"showCPATCPA":true}'); // by the other window
  // No watch changes here, so the listener leaves `brivanta-watches` alone; writing it would put
  // this window's `false` over the other's `true`.
  setOverlay('showAIS', true);
  keepOverlays();
  expect(useOverlays.getState().showCPATCPA).toBe(true);
});
