import { HOUR_MS } from '../../../common/utcTime';
import { dayLetter } from './format';
import { contentLanguage } from './language';

/**
 * Durations as text. Views differ in how much room they have and how exact they are, hence the many forms. Minutes are
 * rounded before they are split into hours, so that none reads "2h60". In French they have blanks: "2 h 05".
 */

/** In French, puts no-break blanks between figures and units, and writes minutes as "min". */
function spaced(text: string): string {
  if (contentLanguage() !== 'fr') return text;
  return text.replace(/m(?!in)/g, 'min').replace(/(?<=\d)(?=[a-z])|(?<=[a-z])(?=\d)/g, '\u00a0');
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** "1h05", "0h05", "26h00" */
export const hoursAndMinutes = (minutes: number) =>
  spaced(`${Math.floor(minutes / 60)}h${twoDigits(minutes % 60)}`);

/** "45min", "2h05" */
export const formatDurationMinutes = (minutes: number) =>
  minutes < 60 ? spaced(`${minutes}min`) : hoursAndMinutes(minutes);

const withoutZero = (text: string) => text.replace(/(?<=h)\s?00$/, '');

/** "31h20", "0h30", "5h" */
export const formatEtaHours = (hours: number) => withoutZero(hoursAndMinutes(Math.round(hours * 60)));

/** "45min", "2h30", "5h" */
export const formatSailSegmentDuration = (hours: number) =>
  withoutZero(formatDurationMinutes(Math.round(hours * 60)));

/** "20h30", from a day up "2d 1h30" */
export function formatDaysHoursMinutes(hours: number): string {
  if (hours < 24) return formatEtaHours(hours);
  const minutes = Math.round(hours * 60);
  return `${spaced(`${Math.floor(minutes / 1440)}${dayLetter()}`)} ${formatEtaHours((minutes % 1440) / 60)}`;
}

/** "6h", "1d13h", "2d" */
export function formatDaysHours(hours: number): string {
  const wholeHours = Math.round(hours);
  const days = Math.floor(wholeHours / 24);
  return spaced(
    `${days ? `${days}${dayLetter()}` : ''}${wholeHours % 24 || !days ? `${wholeHours % 24}h` : ''}`,
  );
}

/** Splits a count of the smaller unit into both: "1h5m". The smaller one is left out at 0: "2h". */
const inTwoUnits = (count: number, larger: string, smaller: string, gap = '') =>
  spaced(`${Math.floor(count / 60)}${larger}${count % 60 ? `${gap}${count % 60}${smaller}` : ''}`);

/** "<1 min", "18 min", "1h30m", and after the second day "7 d" */
export function formatAge(ms: number): string {
  const minutes = Math.floor(ms / 60_000);
  if (minutes < 1) return '<1 min';
  if (minutes < 60) return `${minutes} min`;
  if (minutes > 2 * 24 * 60) return `${Math.round(minutes / 24 / 60)} ${dayLetter()}`;
  return inTwoUnits(minutes, 'h', 'm');
}

/** As `formatAge`, in whole hours after the first: "2h" */
export const formatRoughAge = (ms: number) =>
  formatAge(ms < HOUR_MS ? ms : Math.floor(ms / HOUR_MS) * HOUR_MS);

/** As `formatRoughAge`, for readings that come every second: below a minute "45 s", in steps of 5 */
export const formatReadingAge = (ms: number) =>
  ms < 60_000 ? `${Math.floor(ms / 5000) * 5} s` : formatRoughAge(ms);

/** "45s", "5m30s", "1h5m" */
export function formatTransferTime(seconds: number): string {
  if (seconds < 60) return spaced(`${seconds}s`);
  return seconds < 3600 ? inTwoUnits(seconds, 'm', 's') : inTwoUnits(Math.floor(seconds / 60), 'h', 'm');
}

/** "30s", "5min", "1h 30min", "5h" */
export function formatLaylineEta(minutes: number): string {
  if (minutes < 1) return spaced(`${Math.round(minutes * 60)}s`);
  const wholeMinutes = Math.round(minutes);
  return wholeMinutes < 60 ? spaced(`${wholeMinutes}min`) : inTwoUnits(wholeMinutes, 'h', 'min', ' ');
}

/** "59m", "2h 1m" */
export function formatRuntime(seconds: number): string {
  const minutes = Math.floor(seconds / 60);
  return spaced(minutes < 60 ? `${minutes}m` : `${Math.floor(minutes / 60)}h ${minutes % 60}m`);
}

/** "45s", "59m", "23h", "2d" */
export function formatCalibrationAge(seconds: number): string {
  if (seconds < 60) return spaced(`${Math.round(seconds)}s`);
  if (seconds < 3600) return spaced(`${Math.floor(seconds / 60)}m`);
  return spaced(
    seconds < 86_400 ? `${Math.floor(seconds / 3600)}h` : `${Math.floor(seconds / 86_400)}${dayLetter()}`,
  );
}

/** "12:05", "75:00" */
export const formatMinutesSeconds = (seconds: number) =>
  `${Math.floor(seconds / 60)}:${twoDigits(Math.floor(seconds % 60))}`;

/** "1:15", "1:02:05" */
export const formatElapsed = (seconds: number) =>
  seconds < 3600
    ? formatMinutesSeconds(seconds)
    : `${Math.floor(seconds / 3600)}:${formatMinutesSeconds(seconds % 3600).padStart(5, '0')}`;

/** "05:07", from a day up "2d 03:15" */
export function formatReplayDuration(ms: number): string {
  const minutes = Math.max(0, Math.floor(ms / 60_000));
  const days = Math.floor(minutes / 1440);
  const clock = formatMinutesSeconds(minutes % 1440).padStart(5, '0');
  return days > 0 ? `${spaced(`${days}${dayLetter()}`)} ${clock}` : clock;
}
