/*
 * Checks how stored overlay switches and presets are read back when the record is older than the
 * program or partly invalid. Each test puts its own storage in place first, then saves or reads
 * through the functions under test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../store/storageForTests';
import { listOverlayPresets, saveOverlayPreset } from './overlayPresets';
import { DEFAULT_OVERLAY_SETTINGS, overlaysAtStart } from './overlays';

afterEach(() => vi.unstubAllGlobals());

/**
 * The names of the switches that are on; `flatMap` drops the empty arrays of the others.
 */
const on = (overlays: object) => Object.entries(overlays).flatMap(([key, value]) => (value ? key : []));

test('switches come back as they were left, newer ones as usual, and what was only passing stays off', () => {
  const stored = { showWindRoses: false, showAIS: true, showSplitScreen: true, showFromTomorrow: true };
  // 'yes' isn't a boolean, so this switch falls back to its default, which is on.
  stubStorage().set('brivanta-overlays', JSON.stringify({ ...stored, showOwnShip: 'yes' }));
  const usual = ['showOwnShip', 'showClimateIndices'];
  // `showFromTomorrow` is unknown to the defaults and is kept; `showSplitScreen` was stored as on
  // but starts off.
  expect(on(overlaysAtStart(false)).sort()).toEqual(['showAIS', 'showFromTomorrow', ...usual].sort());
  expect(overlaysAtStart(true).showIsochrone).toBe(true);
});

test('a preset of the same name takes the new switches and keeps its spelling', () => {
  stubStorage();
  const first = saveOverlayPreset(' transat ', DEFAULT_OVERLAY_SETTINGS);
  saveOverlayPreset('Côtier', DEFAULT_OVERLAY_SETTINGS);
  // Matches "transat" despite the capital, so the first preset keeps its id.
  saveOverlayPreset('Transat', { ...DEFAULT_OVERLAY_SETTINGS, showAIS: true });
  expect(listOverlayPresets()).toMatchObject([
    { name: 'Côtier' },
    { id: first.id, name: 'transat', settings: { showAIS: true } },
  ]);
  expect(() => saveOverlayPreset('  ', DEFAULT_OVERLAY_SETTINGS)).toThrow('Preset name cannot be empty');
});

test('a preset from before a switch existed has that switch as usual', () => {
  const preset = { id: 'preset-1-abcde', name: 'Old', createdAt: '2026-01-01', settings: { showAIS: true } };
  // The invalid second entry must not cost the valid one.
  stubStorage().set('brivanta-overlay-presets', JSON.stringify([preset, 'not a preset']));
  expect(on(listOverlayPresets()[0]?.settings ?? {})).toContain('showClimateIndices');
});
