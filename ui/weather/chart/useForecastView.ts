import * as v from 'valibot';
import { create } from 'zustand';
import type { Box } from '../../../common/sphere';
import { foldPanel, openPanel } from '../../core/session/chartPanels';
import { StoredBox } from '../../core/store/storedBox';
import { storedText, storedValue, workspaceKey } from '../../core/store/storedValue';

export const VIEW_MODES = ['wind', 'pressure', 'waves'] as const;
/**
 * The last three are animations: `particles` has few particles with long trails, `windgl` many fine ones, and `waveParticles`
 * moving wave crests.
 */
export const WIND_STYLES = ['barbs', 'arrows', 'heatmap', 'particles', 'windgl', 'waveParticles'] as const;
/** `wavegl` is an animation with many fine particles. */
export const WAVE_SUB_MODES = ['height', 'decomposition', 'crossSea', 'wavegl'] as const;

export type ForecastViewMode = (typeof VIEW_MODES)[number];
export type WindStyle = (typeof WIND_STYLES)[number];
export type WaveSubMode = (typeof WAVE_SUB_MODES)[number];

/** The kind of weather that a chart draws, and its styles. */
export interface WeatherView {
  viewMode: ForecastViewMode;
  windStyles: ReadonlySet<WindStyle>;
  waveSubMode: ReadonlySet<WaveSubMode>;
}

/** Purpose of a chosen area: the public forecast, or a GRIB file to download. */
export type AreaUse = 'forecast' | 'file';
export type AreaSource = (typeof AREA_SOURCES)[number];

interface ForecastViewStore extends WeatherView {
  /** Origin of the forecast's area: the active route, the visible chart, or a drawn zone. */
  areaSource: AreaSource;
  area: Box | null;
  /** Purpose of the area that the sailor is drawing on the chart; null while none is drawn. */
  drawingArea: AreaUse | null;
  /** Purpose of the present area. If that is a file, no forecast is fetched until `wantForecast` is called. */
  areaUse: AreaUse;
  setViewMode(viewMode: ForecastViewMode): void;
  toggleWindStyle(style: WindStyle): void;
  toggleWaveSubMode(mode: WaveSubMode): void;
  setArea(area: Box, source: AreaSource, use?: AreaUse): void;
  drawArea(use: AreaUse): void;
  endDrawing(): void;
  /** Also fetches the forecast of an area that was chosen for a file. */
  wantForecast(): void;
}

const AREA_SOURCES = ['route', 'chart', 'zone'] as const;

const keptSource = storedText('brivanta-forecast-area-source', v.picklist(AREA_SOURCES), 'zone');
const keptArea = storedValue(workspaceKey('brivanta-forecast-area'), v.nullable(StoredBox), null);
const viewMode = storedText('brivanta-forecast-view-mode', v.picklist(VIEW_MODES), 'wind');

/** A stored set of options. Unknown ones, from another version, are left out. */
const storedSet = <T extends string>(key: string, options: readonly T[], defaultOption: T) =>
  storedValue(
    key,
    v.pipe(
      v.array(v.string()),
      v.transform((names) =>
        names.filter((name): name is T => (options as readonly string[]).includes(name)),
      ),
    ),
    [defaultOption],
  );
const windStyles = storedSet('brivanta-wind-styles', WIND_STYLES, 'barbs');
const waveSubMode = storedSet('brivanta-wave-submode', WAVE_SUB_MODES, 'height');

/** Styles that exclude each other, because their symbols would overlap. */
const EXCLUSIVE_STYLES: Partial<Record<WindStyle, WindStyle>> = { barbs: 'arrows', arrows: 'barbs' };

const toggled = <T>(options: ReadonlySet<T>, option: T) =>
  new Set(
    options.has(option) ? [...options].filter((selected) => selected !== option) : [...options, option],
  );

/** Store of what the main chart shows of the weather, and of the forecast's area. */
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
    const excludedStyle = EXCLUSIVE_STYLES[style];
    if (excludedStyle && styles.has(style)) styles.delete(excludedStyle);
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
    foldPanel('forecast'); // to leave the whole chart free for drawing
  },
  endDrawing() {
    if (get().drawingArea === 'file') openPanel('forecast'); // to choose a GRIB file there
    set({ drawingArea: null });
  },
  wantForecast: () => set({ areaUse: 'forecast' }),
}));

/** Whether a chart animates wind or waves. */
export const isAnimated = ({ viewMode, windStyles, waveSubMode }: WeatherView): boolean =>
  viewMode === 'wind'
    ? (['particles', 'windgl', 'waveParticles'] as const).some((style) => windStyles.has(style))
    : viewMode === 'waves' && waveSubMode.has('wavegl');

/** Which of the colours on the main chart need a scale; null if none are shown. */
export const useHeatmapType = () =>
  useForecastView(({ viewMode, windStyles, waveSubMode }) => {
    if (viewMode === 'wind' && windStyles.has('heatmap')) return 'wind';
    return viewMode === 'waves' && waveSubMode.has('height') ? 'wave' : null;
  });
