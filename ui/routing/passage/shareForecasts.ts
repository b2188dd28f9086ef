import { onChangeOf } from '../../core/kit/reportFaults';
import {
  isWithin,
  RESPONSE_MS,
  renewedAtMs,
  renewForecasts,
  useForecastRenewal,
} from '../../core/net/forecastAge';
import {
  cachedForecasts,
  cacheForecast,
  notifyNewerForecast,
  onNewerForecast,
  pointForecastCache,
  positionKey,
} from '../../core/net/forecastCache';
import { type ForecastPoint, seaFetchedAt } from '../../core/net/forecastPoint';
import { activePassageInput } from './activePassageInput';
import { fetchForecastAlong } from './forecastOnTheWay';
import { simulatePassage } from './simulatePassage';

/** What has arrived in a window, or when the sailor has fetched the forecasts anew there. */
type News = { forecasts: readonly ForecastPoint[] } | { renewedAtMs: number };

const newestPartMs = (forecast: ForecastPoint) => Math.max(forecast.fetchedAt, seaFetchedAt(forecast));

/**
 * Shares the forecasts of places with the other windows, so that none says GO while another knows of a gale. When the sailor has
 * fetched them anew in one, the others also fetch what their own active route lacks. Returns the clean-up.
 */
export function shareForecasts(): () => void {
  const otherWindows = new BroadcastChannel('brivanta-forecasts');
  const post = (news: News) => otherWindows.postMessage(news);
  const shared = new WeakSet<ForecastPoint>();
  otherWindows.onmessage = ({ data: news }: MessageEvent<News>) => {
    if ('forecasts' in news) {
      for (const forecast of news.forecasts) {
        const own = pointForecastCache.get(positionKey(forecast.lat, forecast.lng));
        if (own && newestPartMs(own) >= newestPartMs(forecast)) continue;
        shared.add(forecast);
        cacheForecast(forecast);
      }
      notifyNewerForecast();
      return;
    }
    const { renewedAtMs: atMs } = news;
    if (atMs <= renewedAtMs()) return;
    const planned = activePassageInput(Date.now());
    if (planned) void fetchForecastAlong(simulatePassage(planned), planned.onHand, atMs, { isForced: true });
    else renewForecasts(atMs);
  };
  const unsubscribes = [
    onNewerForecast(() => {
      const isNew = (forecast: ForecastPoint) =>
        !shared.has(forecast) && isWithin(RESPONSE_MS, newestPartMs(forecast));
      const forecasts = cachedForecasts().filter(isNew);
      for (const forecast of forecasts) shared.add(forecast);
      if (forecasts.length > 0) post({ forecasts });
    }),
    onChangeOf(useForecastRenewal, ({ atMs }) => post({ renewedAtMs: atMs })),
  ];
  return () => {
    for (const unsubscribe of unsubscribes) unsubscribe();
    otherWindows.close();
  };
}
