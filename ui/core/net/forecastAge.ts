import { HOUR_MS } from '../../../common/utcTime';

/** How long a fetched forecast is fresh. Weather models run every six hours, some wave models every twelve. */
export const FORECAST_FRESH_MS = { air: 3 * HOUR_MS, sea: 6 * HOUR_MS };

/** Whether a time is less than a span from now. False far in the future: such a time was noted before the clock was set back. */
export const isWithin = (spanMs: number, timeMs: number) => Math.abs(Date.now() - timeMs) < spanMs;

/** Whether a forecast is too new to be fetched again. */
export const isFreshForecast = ({ fetchedAt }: { fetchedAt: number }) =>
  isWithin(FORECAST_FRESH_MS.air, fetchedAt);
