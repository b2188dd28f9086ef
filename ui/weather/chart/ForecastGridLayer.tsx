import { useEffect, useMemo } from 'react';
import { useMap } from 'react-leaflet';
import { pointForecastCache } from '../../core/net/forecastCache';
import { useOfflineStatus } from '../../core/net/useOfflineStatus';
import { shownArea, useForecastAreas } from '../areas/useForecastAreas';
import { useShownWeather } from './shownWeather';
import { useForecastView } from './useForecastView';
import { sizesForStep, WeatherOnChart } from './WeatherOnChart';
import { spotOfForecast, spotsOf } from './weatherSpot';

const CREDIT = '<a href="https://open-meteo.com/">Open-Meteo</a>';

/** The public forecast for the area that the sailor has drawn, or taken around the route. */
export function ForecastGridLayer() {
  const { isMain, moment } = useShownWeather();
  const area = useForecastAreas(shownArea);
  const wanted = useForecastView((s) => s.area);
  // An area that was drawn for a file leaves the chart as it is.
  const isWanted = useForecastView((s) => s.areaUse === 'forecast');
  useEffect(() => {
    if (!isWanted || !isMain) return;
    const { show, pause } = useForecastAreas.getState();
    show(wanted);
    return pause;
  }, [wanted, isWanted, isMain]);
  const chart = useMap();
  const isCredited = isMain && area !== null;
  useEffect(() => {
    if (!isCredited) return;
    chart.attributionControl.addAttribution(CREDIT);
    return () => void chart.attributionControl.removeAttribution(CREDIT);
  }, [chart, isCredited]);
  const online = useOfflineStatus((s) => s.online);
  const spots = useMemo(() => {
    if (area) return spotsOf(area, moment);
    // Without a network no area can be fetched, but what is kept of single positions is worth seeing.
    const kept = online || wanted ? [] : [...pointForecastCache.values()];
    return kept.flatMap((forecast) => spotOfForecast(forecast, moment) ?? []);
  }, [area, moment, online, wanted]);
  const stepDeg = area?.grid.latStep ?? 1;
  const sizes = useMemo(() => sizesForStep(stepDeg), [stepDeg]);
  return <WeatherOnChart spots={spots} stepDeg={stepDeg} thins sizes={sizes} />;
}
