import { afterEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../store/storageForTests';
import { DEFAULT_OVERLAY_SETTINGS, keepOverlays, replaceOverlays, setOverlay, useOverlays } from './overlays';

afterEach(() => vi.unstubAllGlobals());

const on = (overlays: object) => Object.entries(overlays).flatMap(([key, value]) => (value ? key : []));

test('switches come back as they were left, newer ones as usual, and what was only passing stays off', () => {
  const stored = { showWindRoses: false, showAIS: true, showSplitScreen: true, showFromTomorrow: true };
  stubStorage().set('brivanta-overlays', JSON.stringify({ ...stored, showOwnShip: 'yes' }));
  keepOverlays();
  const usual = ['showOwnShip', 'showClimateIndices'];
  expect(on(useOverlays.getState()).sort()).toEqual(['showAIS', 'showFromTomorrow', ...usual].sort());
});

test('neither a preset nor a restored backup ends the collision watch; who had it on keeps it', () => {
  const kept = stubStorage();
  const isOn = () => useOverlays.getState().showCPATCPA;
  kept.set('brivanta-overlays', JSON.stringify({ showCPATCPA: true }));
  const close = keepOverlays();
  replaceOverlays({ ...DEFAULT_OVERLAY_SETTINGS, showAIS: true });
  expect([isOn(), useOverlays.getState().showAIS]).toEqual([true, true]);
  close();
  kept.set('brivanta-overlays', JSON.stringify({ showCPATCPA: false }));
  keepOverlays();
  expect(isOn()).toBe(true);
  setOverlay('showCPATCPA', false);
  keepOverlays();
  expect(isOn()).toBe(false);
});
