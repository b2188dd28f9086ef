import * as v from 'valibot';
import { create } from 'zustand';
import type { Box } from '../../../common/sphere';
import { foldPanel, openPanel } from '../../core/session/chartPanels';
import { StoredBox } from '../../core/store/storedBox';
import { storedText, storedValue, workspaceKey } from '../../core/store/storedValue';

export const VIEW_MODES = ['wind', 'pressure', 'waves'] as const;
export const WIND_STYLES = ['barbs', 'arrows', 'heatmap', 'particles', 'windgl', 'waveParticles'] as const;
export const WAVE_SUB_MODES = ['height', 'decomposition', 'crossSea', 'wavegl'] as const;

export type ForecastViewMode = (typeof VIEW_MODES)[number];
export type WindStyle = (typeof WIND_STYLES)[number];
export type WaveSubMode = (typeof WAVE_SUB_MODES)[number];

/** What of the weather is drawn on a chart, and how. */
export interface WeatherView {
  viewMode: ForecastViewMode;
  windStyles: ReadonlySet<WindStyle>;
  waveSubMode: ReadonlySet<WaveSubMode>;
}

export type AreaUse = 'forecast' | 'file';
export type AreaSource = (typeof AREA_SOURCES)[number];

interface ForecastViewStore extends WeatherView {
  /** Where the forecast area comes from: around the route, what the chart showed, or drawn. */
  areaSource: AreaSource;
  area: Box | null;
  /** What an area is drawn for: the next press on the chart begins it. */
  drawingArea: AreaUse | null;
  /** An area for a file costs no forecast of its own until the sailor asks for that. */
  areaUse: AreaUse;
  setViewMode(viewMode: ForecastViewMode): void;
  toggleWindStyle(style: WindStyle): void;
  toggleWaveSubMode(mode: WaveSubMode): void;
  setArea(area: Box, source: AreaSource, use?: AreaUse): void;
  drawArea(use: AreaUse): void;
  endDrawing(): void;
  /** The forecast is wanted for the area, whatever it was drawn for. */
  wantForecast(): void;
}

const AREA_SOURCES = ['route', 'chart', 'zone'] as const;

const keptSource = storedText('brivanta-forecast-area-source', v.picklist(AREA_SOURCES), 'zone');
const keptArea = storedValue(workspaceKey('brivanta-forecast-area'), v.nullable(StoredBox), null);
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
  areaSource: keptSource.read(),
  area: keptArea.read(),
  drawingArea: null,
  areaUse: 'forecast',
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
  setArea(area, areaSource, areaUse = 'forecast') {
    set({ area, areaSource, areaUse });
    keptSource.write(areaSource);
    keptArea.write(area);
  },
  drawArea(drawingArea) {
    set({ drawingArea });
    foldPanel('forecast'); // the whole chart is free to draw on
  },
  endDrawing() {
    if (get().drawingArea === 'file') openPanel('forecast'); // where the files are chosen
    set({ drawingArea: null });
  },
  wantForecast: () => set({ areaUse: 'forecast' }),
}));
