import { HOUR_MS } from '../../../common/utcTime';
import { formatDate, formatShortDay } from '../../core/i18n/format';
import type { IsochroneDepartureWindow } from '../isochroneResult';

/** "Sun 5 Jan 06:00 UTC" */
export function formatUtcSlotLabel(date: Date): string {
  const day = formatDate(date.getTime(), {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
    timeZone: 'UTC',
  });
  return `${day} ${date.toISOString().slice(11, 16)} UTC`;
}

/**
 * "Sat 02:10", or "8 Jan 20:03" after six days, when the weekday would be ambiguous. To be used below a heading that
 * names UTC.
 */
export function utcEtaLabel(departure: Date, hours: number): string {
  const arrival = new Date(departure.getTime() + hours * HOUR_MS);
  const day =
    hours < 6 * 24
      ? formatDate(arrival.getTime(), { weekday: 'short', timeZone: 'UTC' })
      : formatShortDay(arrival.getTime());
  return `${day} ${arrival.toISOString().slice(11, 16)}`;
}

/**
 * Arrival in epoch milliseconds. Null if it is unknown, because the route is incomplete (score 0) or the forecast ends on the way
 * (`coveredShare`).
 */
export const arrivalOf = ({ route, score, coveredShare, departureTime }: IsochroneDepartureWindow) =>
  route && score > 0 && coveredShare === undefined
    ? departureTime.getTime() + route.totalTimeHours * HOUR_MS
    : null;

/** Whether a departure is more than an hour ago. A boat that leaves up to an hour late still meets the same weather. */
export const hasPassed = ({ departureTime }: Pick<IsochroneDepartureWindow, 'departureTime'>, now: number) =>
  departureTime.getTime() <= now - HOUR_MS;
