import { HOUR_MS } from '../../../common/utcTime';

/** How long a fetched forecast is fresh: weather models run every six hours, some of the sea's every twelve. */
export const FORECAST_FRESH_MS = { air: 3 * HOUR_MS, sea: 6 * HOUR_MS };

/** Whether a time is less than a span from now. One far in the future was noted before the clock was set back. */
export const isWithin = (spanMs: number, timeMs: number) => Math.abs(Date.now() - timeMs) < spanMs;

/** Whether a forecast needn't be fetched again yet. */
export const isFreshForecast = ({ fetchedAt }: { fetchedAt: number }) =>
  isWithin(FORECAST_FRESH_MS.air, fetchedAt);
