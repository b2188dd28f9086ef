/*
 * Checks how a season is written in both languages, and that it can be rebuilt from its months.
 */
import { expect, test } from 'vitest';
import { isInSeason, type Season, seasonText, seasonWhere } from './seasons';

test.each<{ season: Season; english: string; french: string }>([
  { season: [[12, 5]], english: 'December to May', french: 'décembre à mai' },
  { season: [[5, 5], [9, 9]], english: 'May and September', french: 'mai et septembre' }, // biome-ignore format: a row
  { season: [[4, 6], [9, 12]], english: 'April to June and September to December', french: 'avril à juin et septembre à décembre' }, // biome-ignore format: a row
  { season: [[1, 12]], english: 'all year', french: 'toute l’année' },
  { season: [], english: '', french: '' },
])('a season is written "$english"', ({ season, english, french }) => {
  expect(seasonText(season, 'en')).toBe(english);
  expect(seasonText(season, 'fr')).toBe(french);
  // For [12, 5] the months 1 to 5 and 12 hold. Only 12 has no such month before it, so one part
  // starts there and runs on to 5.
  expect(seasonWhere((month) => isInSeason(season, month))).toEqual(season);
});
