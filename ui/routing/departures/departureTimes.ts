import { HOUR_MS } from '../../../common/utcTime';
import { onThisClock } from '../../core/i18n/clock';
import { formatDate, formatShortDay } from '../../core/i18n/format';
import type { IsochroneDepartureWindow } from '../isochroneResult';

/** Delay after the last moment to leave that doesn't matter yet. */
const LATE_MS = 10 * 60_000;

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

/** The same with the time on this computer's clock: "Sat 2 Jan 12:00 UTC (Sun 01:00 UTC+13)" */
export function labelOnBothClocks(date: Date): string {
  const here = onThisClock(date.getTime());
  return formatUtcSlotLabel(date) + (here ? ` (${here})` : '');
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

type TimeToLeave = Pick<IsochroneDepartureWindow, 'departureTime' | 'leaveByMs'>;

/**
 * When it is too late for a departure. A boat that leaves up to an hour late still meets the same weather, but not always the same
 * tidal stream.
 */
export const passesAtMs = ({ departureTime, leaveByMs }: TimeToLeave): number =>
  leaveByMs === undefined ? departureTime.getTime() + HOUR_MS : leaveByMs + LATE_MS;

export const hasPassed = (departure: TimeToLeave, now: number) => passesAtMs(departure) <= now;
