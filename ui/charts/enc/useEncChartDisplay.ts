import * as v from 'valibot';
import { create } from 'zustand';
import type { MapStyle } from '../../core/map/baseMaps';
import { storedList, storedValue, transientKey, workspaceKey } from '../../core/store/storedValue';
import { type EncPaletteMode, encPaletteForBaseMap } from './portrayal/palettes';

/** A chart that was converted from the cells of an electronic chart (ENC), and added to the map. */
export interface EncDisplayEntry {
  id: string;
  visible: boolean;
}

/** How converted charts are drawn. The depths are in metres. */
export interface EncDisplaySettings {
  safetyDepth: number;
  shallowDepth: number;
  deepDepth: number;
  showSoundings: boolean;
  showContourLabels: boolean;
  paletteOverride: 'auto' | EncPaletteMode;
}

export const DEFAULT_ENC_SETTINGS: EncDisplaySettings = {
  safetyDepth: 5,
  shallowDepth: 2,
  deepDepth: 30,
  showSoundings: true,
  showContourLabels: true,
  paletteOverride: 'auto',
};

const storedCharts = storedList<EncDisplayEntry>(
  transientKey(workspaceKey('brivanta-enc-charts')),
  v.object({ id: v.string(), visible: v.boolean() }),
);

const Depth = v.pipe(v.number(), v.finite());
const storedSettings = storedValue<EncDisplaySettings>(
  'brivanta-enc-settings',
  v.object({
    safetyDepth: Depth,
    shallowDepth: Depth,
    deepDepth: Depth,
    showSoundings: v.boolean(),
    showContourLabels: v.boolean(),
    paletteOverride: v.picklist(['auto', 'day', 'dusk', 'night']),
  }),
  DEFAULT_ENC_SETTINGS,
);

interface EncChartDisplay {
  /** In drawing order: the last one lies on top. */
  encCharts: readonly EncDisplayEntry[];
  settings: EncDisplaySettings;
  addChart(entry: EncDisplayEntry): void;
  /** Puts a chart on top of the others and makes it visible. */
  showChart(id: string): void;
  removeChart(id: string): void;
  toggleChartVisibility(id: string): void;
  updateSettings(change: Partial<EncDisplaySettings>): void;
}

/** The converted charts on the map, and the settings for drawing them. */
export const useEncChartDisplay = create<EncChartDisplay>()((set, get) => {
  const keep = (encCharts: EncDisplayEntry[]) => {
    storedCharts.write(encCharts);
    set({ encCharts });
  };
  return {
    encCharts: storedCharts.read(),
    settings: storedSettings.read(),
    addChart(entry) {
      const { encCharts } = get();
      if (!encCharts.some(({ id }) => id === entry.id)) keep([...encCharts, entry]);
    },
    showChart: (id) => keep([...get().encCharts.filter((entry) => entry.id !== id), { id, visible: true }]),
    removeChart: (id) => keep(get().encCharts.filter((entry) => entry.id !== id)),
    toggleChartVisibility: (id) =>
      keep(get().encCharts.map((entry) => (entry.id === id ? { ...entry, visible: !entry.visible } : entry))),
    updateSettings(change) {
      const settings = { ...get().settings, ...change };
      storedSettings.write(settings);
      set({ settings });
    },
  };
});

/** Returns the palette that the sailor has chosen. "auto" follows the brightness of the base map. */
export const paletteModeFor = ({ paletteOverride }: EncDisplaySettings, style: MapStyle): EncPaletteMode =>
  paletteOverride === 'auto' ? encPaletteForBaseMap(style) : paletteOverride;
