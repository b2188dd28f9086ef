import * as v from 'valibot';
import { type OverlaySettings, StoredOverlays } from '../../core/session/overlays';
import { storedList } from '../../core/store/storedValue';

const OverlayPreset = v.object({
  id: v.string(),
  name: v.string(),
  /** When it was last saved under this name. */
  createdAt: v.string(),
  settings: StoredOverlays,
});
/** A combination of layer switches that the user has saved under a name. */
export type OverlayPreset = v.InferOutput<typeof OverlayPreset>;

const store = storedList<OverlayPreset>('brivanta-overlay-presets', OverlayPreset);

export const readOverlayPresets = (): OverlayPreset[] => store.read();

/** Returns false if the presets couldn't be stored; the user has then been notified. */
export const writeOverlayPresets = (presets: OverlayPreset[]): boolean => store.write(presets);

/** The presets in alphabetical order. */
export function listOverlayPresets(): OverlayPreset[] {
  return readOverlayPresets().sort((a, b) => a.name.localeCompare(b.name));
}

/**
 * Saves a preset. One with the same name, whatever its case, is replaced, but keeps its id and the spelling of its
 * name.
 */
export function saveOverlayPreset(name: string, settings: OverlaySettings): OverlayPreset {
  const trimmed = name.trim();
  if (!trimmed) throw new Error('Preset name cannot be empty');
  const presets = readOverlayPresets();
  const earlier = presets.find((preset) => preset.name.toLowerCase() === trimmed.toLowerCase());
  const saved = {
    id: earlier?.id ?? `preset-${Date.now()}-${randomCharacters(5)}`,
    name: earlier?.name ?? trimmed,
    createdAt: new Date().toISOString(),
    settings: { ...settings },
  };
  writeOverlayPresets(earlier ? presets.map((p) => (p === earlier ? saved : p)) : [...presets, saved]);
  return saved;
}

export function deleteOverlayPreset(id: string) {
  writeOverlayPresets(readOverlayPresets().filter((preset) => preset.id !== id));
}

function randomCharacters(count: number): string {
  return Array.from({ length: count }, () => Math.floor(Math.random() * 36).toString(36)).join('');
}
