import { onChangeOf } from '../../core/kit/reportFaults';
import {
  isFromFuture,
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

const knownSinceMs = (isKnown: boolean, fetchedAt: number) =>
  isKnown && !isFromFuture(fetchedAt) ? fetchedAt : 0;
const airMs = ({ hours, fetchedAt }: ForecastPoint) => knownSinceMs(hours.length > 0, fetchedAt);
/** An answer without any wave is no news of the sea. */
const seaMs = (forecast: ForecastPoint) =>
  knownSinceMs(
    forecast.seaHours?.wave_height?.some((height) => height !== null) ?? false,
    seaFetchedAt(forecast),
  );

/** The newer wind and the newer sea of two forecasts for the same place. `own` itself if the other has nothing newer. */
export function newestParts(own: ForecastPoint, other: ForecastPoint): ForecastPoint {
  const air = airMs(other) > airMs(own) ? other : own;
  const sea = seaMs(own) === seaMs(other) ? air : seaMs(other) > seaMs(own) ? other : own;
  if (air === sea) return air;
  const { marine, seaHours, isSeaBridged } = sea;
  return { ...air, marine, seaHours, isSeaBridged, seaFetchedAt: seaFetchedAt(sea) };
}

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
        const newest = own ? newestParts(own, forecast) : forecast;
        if (newest === own) continue;
        if (newest === forecast) shared.add(forecast); // one joined from both is news for the other window, too
        cacheForecast(newest);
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
