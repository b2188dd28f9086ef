/*
 * Checks which advantages a slower route is credited with over the direct one, and how they are
 * worded in English.
 */
import { expect, test } from 'vitest';
import { textsIn } from '../../core/i18n/texts';
import type { RoutedRoute } from '../isochroneResult';
import { advantagesOver } from './advantages';

const direct = {
  maxWind: 31,
  maxGust: 31,
  maxWave: 2.4,
  motoringHours: 3,
  safetyScore: 70,
  comfortScore: 60,
} as RoutedRoute;

// Each row overrides a few figures of the direct route, so only these can differ. In the last row
// the wind drops by just 0.2 kts, below the threshold of 1, and the safety score is lower, so
// nothing is listed.
test.each([
  {
    difference: 'less wind and motor',
    route: { maxWind: 22.4, motoringHours: 1 },
    gains: ['less wind (22 kts instead of 31)', '2h less under engine'],
  },
  {
    difference: 'a lower sea',
    route: { maxWave: 1.8, comfortScore: 72 },
    gains: ['lower waves (1.8 m instead of 2.4)', 'more comfort (72 instead of 60)'],
  },
  { difference: 'a gale in one of its hours', route: { maxGust: 60, comfortScore: 90 }, gains: [] },
  { difference: 'unknown waves', route: { maxWave: 0, comfortScore: 90, seaUnknownHours: 5 }, gains: [] },
  { difference: 'hardly any difference', route: { maxWind: 30.8, safetyScore: 69 }, gains: [] },
])('the advantages of a slower route with $difference are $gains', ({ route, gains }) => {
  expect(advantagesOver(direct, { ...direct, ...route }, textsIn('en'))).toEqual(gains);
});
