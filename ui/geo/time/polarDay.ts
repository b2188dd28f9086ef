import { defineTexts, type Pair } from '../../core/i18n/texts';
import type { SunTimes } from './sun';

const texts = defineTexts({
  polarNight: ['Polar night', 'Nuit polaire'],
  midnightSun: ['Midnight sun', 'Soleil de minuit'],
});

/** What a view says in place of sunrise and sunset on a day without them; null on other days. */
export function polarDay({ dayLengthHours }: Pick<SunTimes, 'dayLengthHours'>): Pair | null {
  if (dayLengthHours === 0) return texts.polarNight;
  return dayLengthHours === 24 ? texts.midnightSun : null;
}
