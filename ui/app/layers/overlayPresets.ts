import * as v from 'valibot';
import { type OverlaySettings, StoredOverlays } from '../../core/session/overlays';
import { storedList } from '../../core/store/storedValue';

const OverlayPreset = v.object({
  id: v.string(),
  name: v.string(),
  /** Of the last save under this name. */
  createdAt: v.string(),
  settings: StoredOverlays,
});
/** A named combination of switches. */
export type OverlayPreset = v.InferOutput<typeof OverlayPreset>;

const store = storedList<OverlayPreset>('brivanta-overlay-presets', OverlayPreset);

export const readOverlayPresets = (): OverlayPreset[] => store.read();

/** False when the store refused; the sailor has then been told. */
export const writeOverlayPresets = (presets: OverlayPreset[]): boolean => store.write(presets);

export function listOverlayPresets(): OverlayPreset[] {
  return readOverlayPresets().sort((a, b) => a.name.localeCompare(b.name));
}

/** A preset of that name, in small or capital letters, takes the new switches and keeps its spelling. */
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
