import { utcOffsetHours } from '../../../common/utcOffset';

const offsetText = (hours: number) => {
  const minutes = Math.round(Math.abs(hours) * 60);
  const minutesText = minutes % 60 ? `:${String(minutes % 60).padStart(2, '0')}` : '';
  return `UTC${hours < 0 ? '−' : '+'}${Math.floor(minutes / 60)}${minutesText}`;
};

/**
 * Returns the line about the time zone of the printed times: the computer's zone, not the zones that the boat crossed. It is in
 * French, like the whole printed logbook. Lists two offsets if summer time began or ended during the voyage.
 */
export function printedTimeZone(
  timesMs: readonly number[],
  timeZone = Intl.DateTimeFormat().resolvedOptions().timeZone,
): string {
  const offsets = timesMs.map((time) => offsetText(utcOffsetHours(timeZone, new Date(time))));
  const offsetsText = timeZone === 'UTC' ? '' : [...new Set(offsets)].join(', puis ');
  return `Heures : ${[timeZone, offsetsText].filter(Boolean).join(', ')}`;
}
