import { formatShortDay } from '../../core/i18n/format';

/** "--0615 → --0915" comes back each year, and reads "15 Jun → 15 Sep". */
export const seasonText = (season: string) =>
  season.replace(/--(\d\d)-*(\d\d)/g, (_, month, day) => formatShortDay(Date.UTC(2024, month - 1, day)));
