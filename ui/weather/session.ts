import { whenSwitchedOn } from '../core/session/overlays';
import { showTime, useShown, utcMidnight } from '../core/session/useShown';

/** Entries for the feature's `session`: each function starts its work at once and returns a clean-up function. */

/** Restores GRIB files and cached forecasts. Their code loads after the chart's. */
export function restoreWeather(): () => void {
  /** Null once the session has ended. */
  let unsubscribe: (() => void) | null = () => {};
  void import('./grib/files/subscribeToGribFile').then(({ subscribeToGribFile }) => {
    if (unsubscribe) unsubscribe = subscribeToGribFile();
  });
  void import('./at/storedWeather').then(({ readStoredWeather }) => readStoredWeather());
  return () => {
    unsubscribe?.();
    unsubscribe = null;
  };
}

/** Sets the chart to the present hour when the forecast is switched on, unless the chart shows another day or a GRIB file. */
export function subscribeToForecastSwitch(): () => void {
  return whenSwitchedOn('showForecast', () => {
    const { at, steps, today } = useShown.getState();
    if (!steps && utcMidnight(at) === today) showTime(Date.now());
  });
}
