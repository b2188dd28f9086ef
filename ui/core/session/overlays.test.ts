import { afterEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../store/storageForTests';
import { keepOverlays, useOverlays } from './overlays';

afterEach(() => vi.unstubAllGlobals());

const on = (overlays: object) => Object.entries(overlays).flatMap(([key, value]) => (value ? key : []));

test('switches come back as they were left, newer ones as usual, and what was only passing stays off', () => {
  const stored = { showWindRoses: false, showAIS: true, showSplitScreen: true, showFromTomorrow: true };
  stubStorage().set('brivanta-overlays', JSON.stringify({ ...stored, showOwnShip: 'yes' }));
  keepOverlays();
  const usual = ['showOwnShip', 'showClimateIndices'];
  expect(on(useOverlays.getState()).sort()).toEqual(['showAIS', 'showFromTomorrow', ...usual].sort());
});
