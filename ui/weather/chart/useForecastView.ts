import * as v from 'valibot';
import { create } from 'zustand';
import type { Box } from '../../../common/sphere';
import { storedText, storedValue } from '../../core/store/storedValue';

export const VIEW_MODES = ['wind', 'pressure', 'waves'] as const;
export const WIND_STYLES = ['barbs', 'arrows', 'heatmap'] as const;
export const WAVE_SUB_MODES = ['height', 'decomposition', 'crossSea'] as const;

export type ForecastViewMode = (typeof VIEW_MODES)[number];
export type WindStyle = (typeof WIND_STYLES)[number];
export type WaveSubMode = (typeof WAVE_SUB_MODES)[number];

/** What of the weather is drawn on a chart, and how. */
export interface WeatherView {
  viewMode: ForecastViewMode;
  windStyles: ReadonlySet<WindStyle>;
  waveSubMode: ReadonlySet<WaveSubMode>;
}

interface ForecastViewStore extends WeatherView {
  /** Where the forecast area comes from. */
  areaSource: 'route' | 'zone';
  area: Box | null;
  /** The next press on the chart begins an area. */
  drawingArea: boolean;
  setViewMode(viewMode: ForecastViewMode): void;
  toggleWindStyle(style: WindStyle): void;
  toggleWaveSubMode(mode: WaveSubMode): void;
  setAreaSource(source: 'route' | 'zone'): void;
  setArea(area: Box | null): void;
  setDrawingArea(drawing: boolean): void;
}

const viewMode = storedText('brivanta-forecast-view-mode', v.picklist(VIEW_MODES), 'wind');

/** What another version has added is left out. */
const setOf = <T extends string>(key: string, known: readonly T[], usual: T) =>
  storedValue(
    key,
    v.pipe(
      v.array(v.string()),
      v.transform((names) => names.filter((name): name is T => (known as readonly string[]).includes(name))),
    ),
    [usual],
  );
const windStyles = setOf('brivanta-wind-styles', WIND_STYLES, 'barbs');
const waveSubMode = setOf('brivanta-wave-submode', WAVE_SUB_MODES, 'height');

/** Barbs and arrows would cover each other. */
const EITHER_OR: Partial<Record<WindStyle, WindStyle>> = { barbs: 'arrows', arrows: 'barbs' };

const toggled = <T>(all: ReadonlySet<T>, one: T) =>
  new Set(all.has(one) ? [...all].filter((other) => other !== one) : [...all, one]);

export const useForecastView = create<ForecastViewStore>()((set, get) => ({
  viewMode: viewMode.read(),
  windStyles: new Set(windStyles.read()),
  waveSubMode: new Set(waveSubMode.read()),
  areaSource: 'zone',
  area: null,
  drawingArea: false,
  setViewMode(mode) {
    set({ viewMode: mode });
    viewMode.write(mode);
  },
  toggleWindStyle(style) {
    const styles = toggled(get().windStyles, style);
    const other = EITHER_OR[style];
    if (other && styles.has(style)) styles.delete(other);
    set({ windStyles: styles });
    windStyles.write([...styles]);
    get().setViewMode('wind');
  },
  toggleWaveSubMode(mode) {
    const modes = toggled(get().waveSubMode, mode);
    set({ waveSubMode: modes });
    waveSubMode.write([...modes]);
  },
  setAreaSource: (areaSource) => set({ areaSource, area: null, drawingArea: false }),
  setArea: (area) => set({ area }),
  setDrawingArea: (drawingArea) => set({ drawingArea }),
}));
