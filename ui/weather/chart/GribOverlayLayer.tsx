/*
 * Looks up the step of the GRIB file that fits the chart's time and view, and turns it into two
 * sets of spots: symbols, and a finer point set for the colours where the view needs them. Both
 * are computed for the resting chart view and handed to WeatherOnChart.
 */
import { useMemo } from 'react';
import { isLand, type LandTest } from '../../../common/land/landTest';
import { useRestingView, useZoom } from '../../core/map/useChartView';
import { useLandReady } from '../../geo/land/useLandReady';
import { shownGribStep } from '../grib/decode/gribLookUp';
import { useGribStack } from '../grib/files/useGribStack';
import { gribFieldSpots, gribSymbolSpots } from './gribSpots';
import { useShownWeather } from './shownWeather';
import { WeatherOnChart } from './WeatherOnChart';
import { SHOWN_FIELD } from './weatherSpot';

const REST_MS = 150;

/** Used until the land data are loaded. Till then some symbols are drawn on land, which does no harm. */
const noLand: LandTest = () => false;

/**
 * Wave symbols grow with the zoom: at zoom 5 they are 76 pixels, from zoom 8 on 100.
 */
const waveSizeAt = (zoom: number) => (zoom < 4 ? 64 : zoom < 6 ? 76 : zoom < 8 ? 88 : 100);

/** Draws the GRIB file in use at the chart's time. */
export function GribOverlayLayer() {
  const gribFile = useGribStack((s) => s.gribFile);
  const { view, moment } = useShownWeather();
  const { at: shownMs } = moment;
  const field = SHOWN_FIELD[view.viewMode];
  const step = useMemo(() => gribFile && shownGribStep(gribFile, shownMs, field), [gribFile, shownMs, field]);
  const chart = useRestingView(REST_MS);
  const wave = waveSizeAt(useZoom());
  // Memoized so that the object stays the same until the wave size changes.
  const sizes = useMemo(() => ({ barb: 40, arrow: 22, pressure: 44, wave }), [wave]);
  // Switching from noLand to isLand changes a dependency of the symbols below, which are then
  // computed again with the real land.
  const landTest = useLandReady() ? isLand : noLand;
  const symbols = useMemo(
    () => (step ? gribSymbolSpots(step, chart, landTest) : []),
    [step, chart, landTest],
  );
  // In the wind view the colours are one of several styles and can be switched off. In the wave
  // view they are always painted.
  const isPainted = view.viewMode === 'waves' || (view.viewMode === 'wind' && view.windStyles.has('heatmap'));
  const colours = useMemo(
    () => (step && isPainted ? gribFieldSpots(step, chart) : null),
    [step, chart, isPainted],
  );
  return (
    <WeatherOnChart
      spots={symbols}
      fieldSpots={colours?.spots ?? []}
      stepDeg={colours?.stepDeg ?? 1}
      sizes={sizes}
    />
  );
}
