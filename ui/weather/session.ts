import { whenSwitchedOn } from '../core/session/overlays';
import { showTime, useShown, utcMidnight } from '../core/session/useShown';

/** Session steps of the weather. Each begins at once and returns its clean-up. */

/** Brings back what was fetched and opened before. The chart doesn't wait for the code that does it. */
export function restoreWeather(): () => void {
  let end: (() => void) | null = () => {};
  void import('./grib/files/followGribFile').then(({ followGribFile }) => {
    if (end) end = followGribFile();
  });
  void import('./areas/useForecastAreas').then(({ restoreAreas }) => restoreAreas());
  void import('../core/net/pointForecast').then(({ warmForecastCache }) => warmForecastCache());
  return () => {
    end?.();
    end = null;
  };
}

/** Switched on, the forecast of today shows the present hour. */
export function followForecastSwitch(): () => void {
  return whenSwitchedOn('showForecast', () => {
    const { at, steps, today } = useShown.getState();
    if (!steps && utcMidnight(at) === today) showTime(Date.now());
  });
}
