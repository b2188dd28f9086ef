import { whenSwitchedOn } from '../core/session/overlays';
import { showTime, useShown, utcMidnight } from '../core/session/useShown';

/** Session steps of the weather. Each begins at once and returns its clean-up. */

/** Restores GRIB files and cached forecasts. Their code loads after the chart's. */
export function restoreWeather(): () => void {
  let stopFollowing: (() => void) | null = () => {};
  void import('./grib/files/followGribFile').then(({ followGribFile }) => {
    if (stopFollowing) stopFollowing = followGribFile();
  });
  void import('./areas/useForecastAreas').then(({ restoreAreas }) => restoreAreas());
  void import('../core/net/pointForecast').then(({ warmForecastCache }) => warmForecastCache());
  return () => {
    stopFollowing?.();
    stopFollowing = null;
  };
}

/** Shows the present hour whenever the forecast is switched on for today. */
export function followForecastSwitch(): () => void {
  return whenSwitchedOn('showForecast', () => {
    const { at, steps, today } = useShown.getState();
    if (!steps && utcMidnight(at) === today) showTime(Date.now());
  });
}
