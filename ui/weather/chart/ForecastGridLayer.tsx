import { useEffect, useMemo } from 'react';
import { useMap } from 'react-leaflet';
import { pointForecastCache } from '../../core/net/forecastCache';
import { useOfflineStatus } from '../../core/net/useOfflineStatus';
import { useAlertThresholds } from '../alertThresholds';
import { shownArea, useForecastAreas } from '../areas/useForecastAreas';
import { useShownWeather } from './shownWeather';
import { useForecastView } from './useForecastView';
import { sizesForStep, WeatherOnChart } from './WeatherOnChart';
import { spotOfForecast, spotsOf } from './weatherSpot';

const CREDIT = '<a href="https://open-meteo.com/">Open-Meteo</a>';

/** Fetches and draws the public forecast of the chosen area. */
export function ForecastGridLayer() {
  const { isMain, moment } = useShownWeather(); // not main: the second chart of a split screen
  const area = useForecastAreas(shownArea);
  const wantedArea = useForecastView((s) => s.area);
  // No forecast is fetched for an area that was drawn for a GRIB file.
  const isWanted = useForecastView((s) => s.areaUse === 'forecast');
  useEffect(() => {
    if (!isWanted || !isMain) return;
    const { show, pause } = useForecastAreas.getState();
    show(wantedArea);
    return pause;
  }, [wantedArea, isWanted, isMain]);
  const chart = useMap();
  const isCredited = isMain && area !== null;
  useEffect(() => {
    if (!isCredited) return;
    chart.attributionControl.addAttribution(CREDIT);
    return () => void chart.attributionControl.removeAttribution(CREDIT);
  }, [chart, isCredited]);
  const limits = useAlertThresholds((s) => s.thresholds);
  const online = useOfflineStatus((s) => s.online);
  const spots = useMemo(() => {
    if (area) return spotsOf(area, moment, limits);
    // Offline without any area, the cached forecasts of single places are shown.
    const cachedForecasts = online || wantedArea ? [] : [...pointForecastCache.values()];
    return cachedForecasts.flatMap((forecast) => spotOfForecast(forecast, moment, limits) ?? []);
  }, [area, moment, limits, online, wantedArea]);
  const stepDeg = area?.grid.latStep ?? 1;
  const sizes = useMemo(() => sizesForStep(stepDeg), [stepDeg]);
  return <WeatherOnChart spots={spots} stepDeg={stepDeg} thins sizes={sizes} />;
}
