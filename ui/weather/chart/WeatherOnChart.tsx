import { memo, useEffect, useMemo } from 'react';
import { create } from 'zustand';
import { boxAround, type LatLng } from '../../../common/sphere';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { useForecastOnChart } from '../../core/session/useForecastOnChart';
import { hoursIn, type Moment } from '../../core/session/useShown';
import { getLoadedWeather } from '../at/getLoadedWeather';
import { loadedWeatherForWarnings, weatherAt } from '../at/weatherAt';
import { comfortInWind } from '../comfort';
import { CrossSeaLayer } from './CrossSeaLayer';
import { HeatmapLayer } from './HeatmapLayer';
import { HEATMAP_OPACITY } from './heatmap';
import { SwellDecompositionLayer } from './SwellDecompositionLayer';
import { SymbolLayer } from './SymbolLayer';
import type { PlacedSymbol } from './SymbolMarks';
import { useShownWeather } from './shownWeather';
import {
  ARROW_SIZES,
  BARB_SIZES,
  PRESSURE_WIDTHS,
  pressureIcon,
  sizeForStep,
  unknownIcon,
  WAVE_SIZES,
  waveArrowIcon,
  windArrowIcon,
  windBarbIcon,
} from './symbols';
import { tooltips } from './texts';
import { pressureTooltipHtml, waveTooltipHtml, windTooltipHtml } from './tooltips';
import type { ForecastViewMode, WeatherView } from './useForecastView';
import { hasDataFor, type WeatherSpot, windOf } from './weatherSpot';

/** Sizes of the weather symbols in pixels. */
export interface SymbolSizes {
  barb: number;
  arrow: number;
  pressure: number;
  wave: number;
}

/** Sizes that suit a grid with this step. */
export const sizesForStep = (stepDeg: number): SymbolSizes => ({
  barb: sizeForStep(BARB_SIZES, stepDeg),
  arrow: sizeForStep(ARROW_SIZES, stepDeg),
  pressure: sizeForStep(PRESSURE_WIDTHS, stepDeg),
  wave: sizeForStep(WAVE_SIZES, stepDeg),
});

/**
 * Distance up to which the value at a grid point colours the sea around it, in steps of the grid. It closes the gap to the next
 * point, even if one between them is missing at a coast.
 */
const REACH_STEPS = 1.5;

interface WeatherOnChartProps {
  spots: readonly WeatherSpot[];
  /** Spots for the colours, if they differ from those for the symbols. */
  fieldSpots?: readonly WeatherSpot[];
  /** Degrees between the spots for the colours. */
  stepDeg: number;
  /** Whether symbols are left out where there isn't room for all. */
  thins?: boolean;
  sizes: SymbolSizes;
}

/** Whether there is no data for the chosen view and time. Views say so, because an empty sea would look like a calm. */
export const useChartIsEmpty = create<boolean>()(() => false);

/** Draws weather from any source, in the chosen view, as symbols and colours with tooltips. */
export const WeatherOnChart = memo((props: WeatherOnChartProps) => {
  const { spots, fieldSpots = spots, stepDeg, thins, sizes } = props;
  const { isMain, view, moment } = useShownWeather();
  const { viewMode, windStyles, waveSubMode } = view;
  const t = useText();
  const isEmpty = useMemo(() => !spots.some((spot) => hasDataFor(spot, viewMode)), [spots, viewMode]);
  useEffect(() => {
    if (isMain) useChartIsEmpty.setState(isEmpty, true);
  }, [isMain, isEmpty]);
  useEffect(() => {
    if (isMain) useForecastOnChart.setState({ area: isEmpty ? null : boxAround(spots, stepDeg / 2) });
  }, [isMain, spots, isEmpty, stepDeg]);
  useEffect(() => (isMain ? () => useForecastOnChart.setState({ area: null }) : undefined), [isMain]);
  // The symbols are faded behind a routed passage, which shows its own winds.
  const isBehind = useForecastOnChart((s) => s.passage !== null) && isMain;
  const symbols = useMemo(() => {
    const symbolOf = symbolFor({ viewMode, windStyles, waveSubMode }, moment, sizes, t);
    return spots.flatMap((spot) => {
      const symbol = symbolOf(spot);
      return symbol ? [{ ...symbol, faded: symbol.faded || isBehind }] : [];
    });
  }, [spots, sizes, viewMode, windStyles, waveSubMode, moment, t, isBehind]);
  const has = (mode: ForecastViewMode, styles: ReadonlySet<string>, style: string) =>
    viewMode === mode && styles.has(style);
  const reachDeg = REACH_STEPS * stepDeg;
  const gridDeg = thins ? stepDeg : undefined;
  return (
    <>
      {has('wind', windStyles, 'heatmap') && (
        <SpotHeatmap type="wind" spots={fieldSpots} amountAt={windSpeedOf} reachDeg={reachDeg} />
      )}
      {has('waves', waveSubMode, 'height') && (
        <SpotHeatmap type="wave" spots={fieldSpots} amountAt={waveHeightOf} reachDeg={reachDeg} />
      )}
      <SymbolLayer symbols={symbols} gridDeg={gridDeg} />
      {has('waves', waveSubMode, 'crossSea') && (
        <CrossSeaLayer spots={fieldSpots} stepDeg={stepDeg} reachDeg={reachDeg} />
      )}
      {has('waves', waveSubMode, 'decomposition') && (
        <SwellDecompositionLayer spots={spots} gridDeg={gridDeg} />
      )}
    </>
  );
});

/** The highest comfort score in the strongest wind that any source on board has there. */
function highestComfortAt(place: LatLng, moment: Moment): number {
  const onBoard = loadedWeatherForWarnings(getLoadedWeather(), Date.now());
  const winds = hoursIn(moment).flatMap((timeMs) => weatherAt(onBoard, place, timeMs).wind?.value ?? []);
  return Math.min(100, ...winds.map(comfortInWind));
}

/** Returns a function that makes a spot's symbol. That gives null where the view has no symbols or the spot no data. */
function symbolFor(view: WeatherView, moment: Moment, sizes: SymbolSizes, t: TextLookup) {
  return (spot: WeatherSpot): PlacedSymbol | null => {
    const { lat, lng, faded } = spot;
    if (spot.unsure?.has(view.viewMode))
      return { lat, lng, faded, symbol: unknownIcon(), tooltip: () => t(tooltips.partOfDay) };
    if (view.viewMode === 'wind') {
      const wind = windOf(spot);
      const tooltip = () => windTooltipHtml(spot, t);
      if (!wind) return null;
      const { speed, direction, gust } = wind;
      if (view.windStyles.has('barbs')) {
        const symbol = windBarbIcon(speed, direction, gust ?? 0, sizes.barb, lat < 0);
        return { lat, lng, faded, tooltip, symbol };
      }
      return view.windStyles.has('arrows')
        ? { lat, lng, faded, tooltip, symbol: windArrowIcon(speed, direction, sizes.arrow) }
        : null;
    }
    if (view.viewMode === 'pressure') {
      const { pressure } = spot;
      if (!pressure) return null;
      const symbol = pressureIcon(pressure.hPa, pressure.change3h, sizes.pressure);
      return { lat, lng, faded, symbol, tooltip: () => pressureTooltipHtml(spot, t) };
    }
    if (!spot.sea || !view.waveSubMode.has('height')) return null;
    const symbol = waveArrowIcon(spot.sea, sizes.wave);
    return {
      lat,
      lng,
      faded,
      symbol,
      tooltip: () => waveTooltipHtml(spot, highestComfortAt(spot, moment), t),
    };
  };
}

const windSpeedOf = (spot: WeatherSpot) => windOf(spot)?.speed;
const waveHeightOf = ({ sea }: WeatherSpot) => sea?.waveHeight;

interface SpotHeatmapProps {
  type: 'wind' | 'wave';
  spots: readonly WeatherSpot[];
  amountAt: (spot: WeatherSpot) => number | null | undefined;
  reachDeg: number;
}

function SpotHeatmap({ type, spots, amountAt, reachDeg }: SpotHeatmapProps) {
  const points = useMemo(
    () =>
      spots.flatMap((spot) => {
        const value = amountAt(spot);
        return value == null ? [] : [{ lat: spot.lat, lng: spot.lng, value }];
      }),
    [spots, amountAt],
  );
  return <HeatmapLayer type={type} points={points} reachDeg={reachDeg} opacity={HEATMAP_OPACITY[type]} />;
}
