/*
 * Checks how presets are merged by name and how incomplete stored data is read, against a stubbed
 * storage.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { DEFAULT_OVERLAY_SETTINGS } from '../../core/session/overlays';
import { stubStorage } from '../../core/store/storageForTests';
import { listOverlayPresets, saveOverlayPreset } from './overlayPresets';

// Restores the globals after each test, so that no stub reaches the next one.
afterEach(() => vi.unstubAllGlobals());

test('saving under an existing name replaces the switches and keeps the spelling of the name', () => {
  stubStorage();
  const first = saveOverlayPreset(' transat ', DEFAULT_OVERLAY_SETTINGS);
  saveOverlayPreset('Côtier', DEFAULT_OVERLAY_SETTINGS);
  saveOverlayPreset('Transat', { ...DEFAULT_OVERLAY_SETTINGS, showAIS: true });
  // Two presets, not three: "Transat" matches the trimmed "transat" regardless of case. "Côtier"
  // comes first because the list is sorted by name.
  expect(listOverlayPresets()).toMatchObject([
    { name: 'Côtier' },
    { id: first.id, name: 'transat', settings: { showAIS: true } },
  ]);
  expect(() => saveOverlayPreset('  ', DEFAULT_OVERLAY_SETTINGS)).toThrow('Preset name cannot be empty');
});

test('a switch that a stored preset lacks has its default state', () => {
  const preset = { id: 'preset-1-abcde', name: 'Old', createdAt: '2026-01-01', settings: { showAIS: true } };
  // The second entry isn't an object, and mustn't prevent the valid one from being read.
  stubStorage().set('brivanta-overlay-presets', JSON.stringify([preset, 'not a preset']));
  expect(listOverlayPresets()[0]?.settings.showClimateIndices).toBe(true); // on by default
});
