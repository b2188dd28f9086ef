/*
 * Chooses the animations from the view mode and its styles, and finds a weather grid for each.
 * Wind gets its grid from useViewWeather; waves do the same when a GRIB file is loaded, and
 * otherwise use the shown forecast area. The grid and its time then go to a MotionLayer, which
 * animates them on the chart. Both wind styles and the wave crests can run together, as each has a
 * layer of its own.
 */
import { useEffect, useMemo } from 'react';
import { useText } from '../../core/i18n/texts';
import { useReportState } from '../../core/net/reportState';
import { useForecastOnChart } from '../../core/session/useForecastOnChart';
import { useLayerTime } from '../../core/session/useLayerTime';
import { hourShown } from '../../core/session/useShown';
import { shownArea, useForecastAreas } from '../areas/useForecastAreas';
import { useShownWeather } from '../chart/shownWeather';
import { isAnimated, useForecastView } from '../chart/useForecastView';
import { useGribStack } from '../grib/files/useGribStack';
import { forecast, weather } from '../texts';
import { useViewWeather } from '../view/useViewWeather';
import { MotionLayer } from './MotionLayer';

/** The chosen animations of wind and waves. */
export function WeatherInMotion() {
  const { view, isMain } = useShownWeather();
  const { viewMode, windStyles, waveSubMode } = view;
  useLayerTime({ hourOnly: forecast.animation, isDrawn: isMain && isAnimated(view) });
  const isWind = viewMode === 'wind';
  return (
    <>
      {isWind && (windStyles.has('particles') || windStyles.has('windgl')) && <WindInMotion />}
      {isWind && windStyles.has('waveParticles') && <WavesInMotion look="waveParticles" />}
      {viewMode === 'waves' && waveSubMode.has('wavegl') && <WavesInMotion look="waveFlow" />}
    </>
  );
}

/** The animated wind covers the whole chart, not only the forecast's area. */
function WindInMotion() {
  const { isMain, view, moment } = useShownWeather();
  const wind = useViewWeather('windSpeed', moment);
  const isWindMoving = isMain && wind.grid !== null;
  // The cleanup sets the shared flag back to false when the grid goes, the chart is no longer the
  // main one or the component unmounts, so the flag doesn't outlast the animation.
  useEffect(() => {
    if (!isWindMoving) return;
    useForecastOnChart.setState({ isWindMoving });
    return () => useForecastOnChart.setState({ isWindMoving: false });
  }, [isWindMoving]);
  return (
    <>
      {view.windStyles.has('particles') && <MotionLayer look="windParticles" {...wind} />}
      {view.windStyles.has('windgl') && <MotionLayer look="windFlow" {...wind} />}
    </>
  );
}

interface WavesProps {
  look: 'waveParticles' | 'waveFlow';
}

function WavesInMotion({ look }: WavesProps) {
  const hasFile = useGribStack((s) => s.gribFile !== null);
  // Each source has its own component because it needs its own hooks, which mustn't be called
  // conditionally within one component.
  return hasFile ? <WavesOfFile look={look} /> : <WavesOfArea look={look} />;
}

function WavesOfFile({ look }: WavesProps) {
  return <MotionLayer look={look} {...useViewWeather('waveHeight', useShownWeather().moment)} />;
}

/** Without a GRIB file waves are drawn in the forecast's area only, because fetching them doubles the number of requests. */
function WavesOfArea({ look }: WavesProps) {
  const t = useText();
  const grid = useForecastAreas((s) => shownArea(s)?.grid ?? null);
  const { moment } = useShownWeather();
  const hasArea = useForecastView((s) => s.area !== null);
  // Memoised, so that the hook gets the same object on each render until hasArea or the language
  // function changes.
  useReportState(
    useMemo(() => (hasArea ? null : { phase: 'failed', reason: t(weather.forecastDrawHint) }), [hasArea, t]),
  );
  return <MotionLayer look={look} grid={grid} timeMs={hourShown(moment)} />;
}
