import { formatDate, formatShortDay } from '../../core/i18n/format';

/**
 * Formats the dates in a text of an official vector chart (S-57): "--0615", a day of each year, becomes "15 Jun", and "20240615"
 * becomes "15 Jun 2024".
 */
export const seasonText = (season: string) =>
  season
    .replace(/--(\d\d)-*(\d\d)/g, (_, month, day) => formatShortDay(Date.UTC(2024, month - 1, day)))
    .replace(/\b(\d{4})(\d\d)(\d\d)\b/g, (_, year, month, day) =>
      formatDate(Date.UTC(year, month - 1, day), { dateStyle: 'medium', timeZone: 'UTC' }),
    );
