/*
 * Scales a byte count by powers of 1024 and words it for the content language.
 */
import { formatNumber } from '../i18n/format';
import { contentLanguage } from '../i18n/language';

const UNITS = { en: ['B', 'KB', 'MB', 'GB'], fr: ['o', 'ko', 'Mo', 'Go'] };

/** "512 B", "1.5 KB", "2.0 MB" or "1.50 GB"; in French "1,5 ko". */
export function formatBytes(bytes: number): string {
  // Counts the thresholds reached: 1.5 MB passes two, so index 2 picks MB.
  const power = [1024, 1024 ** 2, 1024 ** 3].filter((unit) => bytes >= unit).length;
  return `${formatNumber(bytes / 1024 ** power, [0, 1, 1, 2][power])} ${UNITS[contentLanguage()][power]}`;
}
