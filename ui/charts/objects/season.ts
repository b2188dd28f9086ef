import { formatDate, formatShortDay } from '../../core/i18n/format';

/** "--0615 → --0915" comes back each year, and reads "15 Jun → 15 Sep". "20240615" is one day, "15 Jun 2024". */
export const seasonText = (season: string) =>
  season
    .replace(/--(\d\d)-*(\d\d)/g, (_, month, day) => formatShortDay(Date.UTC(2024, month - 1, day)))
    .replace(/\b(\d{4})(\d\d)(\d\d)\b/g, (_, year, month, day) =>
      formatDate(Date.UTC(year, month - 1, day), { dateStyle: 'medium', timeZone: 'UTC' }),
    );
