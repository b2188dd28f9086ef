import { onChangeOf } from '../../core/kit/reportFaults';
import { renewedAtMs, renewForecasts, useForecastRenewal } from '../../core/net/forecastAge';
import { cachedForecasts, cacheForecast, notifyNewerForecast } from '../../core/net/forecastCache';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import { activePassageInput } from './activePassageInput';
import { ageFrom, fetchForecastAlong } from './forecastOnTheWay';
import { simulatePassage } from './simulatePassage';

interface Renewal {
  atMs: number;
  /** What was fetched for it. */
  forecasts: readonly ForecastPoint[];
}

/**
 * Renews the forecasts in this window when the sailor has fetched them anew in another: takes over what has arrived there, and
 * fetches what the active route of this one lacks. Returns the clean-up.
 */
export function shareRenewals(): () => void {
  const otherWindows = new BroadcastChannel('brivanta-forecasts');
  otherWindows.onmessage = ({ data: { atMs, forecasts } }: MessageEvent<Renewal>) => {
    if (atMs <= renewedAtMs()) return;
    for (const forecast of forecasts) cacheForecast(forecast);
    notifyNewerForecast();
    const planned = activePassageInput(Date.now());
    if (planned) void fetchForecastAlong(simulatePassage(planned), planned.onHand, atMs, { isForced: true });
    else renewForecasts(atMs);
  };
  const unsubscribe = onChangeOf(useForecastRenewal, ({ atMs }) => {
    const forecasts = cachedForecasts().filter((forecast) => ageFrom(forecast) >= atMs);
    otherWindows.postMessage({ atMs, forecasts } satisfies Renewal);
  });
  return () => {
    unsubscribe();
    otherWindows.close();
  };
}
