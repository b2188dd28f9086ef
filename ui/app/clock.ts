import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import type { ForecastClock } from '../weather/chart/chartTime';
import { type GribFile, gribStepAt, gribStepValidTimeMs } from '../weather/grib/decode/gribFile';

const LAST_DAY = 6;

const utcMidnight = (time: number) => Math.floor(time / DAY_MS) * DAY_MS;

/** The month on the sailor's own calendar, 1 to 12. */
export const monthAt = (time: number) => new Date(time).getMonth() + 1;

export function clockNow(now: number): ForecastClock {
  return { today: utcMidnight(now), forecastDay: 0, forecastHour: new Date(now).getUTCHours() };
}

export function forecastTimeOf({ today, forecastDay, forecastHour }: ForecastClock): number | null {
  return forecastHour === null ? null : today + forecastDay * DAY_MS + forecastHour * HOUR_MS;
}

/** The moment that the chart shows: the chosen step of the forecast file in use, else that of the clock. */
export function shownTimeOf(
  { gribTimeStep, ...clock }: ForecastClock & { gribTimeStep: number },
  file: GribFile | null,
) {
  const step = file && gribStepAt(file, gribTimeStep);
  return step ? gribStepValidTimeMs(step) : forecastTimeOf(clock);
}

/** The clock at a moment; one outside the forecast's days takes the nearest day and keeps its hour. */
export function clockAt(time: number, now: number): ForecastClock {
  const today = utcMidnight(now);
  const forecastDay = Math.max(0, Math.min(LAST_DAY, Math.floor((time - today) / DAY_MS)));
  return { today, forecastDay, forecastHour: new Date(time).getUTCHours() };
}

/** After midnight the chosen moment stays, so it is fewer days ahead. A moment of yesterday becomes now. */
export function clockAfterMidnight(clock: ForecastClock, now: number): ForecastClock {
  const today = utcMidnight(now);
  const forecastDay = clock.forecastDay - Math.round((today - clock.today) / DAY_MS);
  return forecastDay < 0 ? clockNow(now) : { ...clock, today, forecastDay };
}

/** The climate follows into a new month, unless the sailor looks at another one. */
export function monthAfterMidnight({ month, today }: { month: number; today: number }, now: number): number {
  return month === monthAt(today) ? monthAt(now) : month;
}
