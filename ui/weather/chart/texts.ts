import { defineTexts } from '../../core/i18n/texts';

export const tooltips = defineTexts({
  average: ['avg', 'en moy.'],
  partOfDay: ['Only some hours of this day are known', 'Seules quelques heures de ce jour sont connues'],
  gust: ['Gust', 'Rafales'],
  clouds: ['Clouds', 'Nuages'],
  rain: ['Rain', 'Pluie'],
  current: [
    'Current {{speed}} kts to {{towards}} {{degrees}}°',
    'Courant {{speed}} kts vers {{towards}} {{degrees}}°',
  ],
  seaLevel: ['Sea level {{level}} m', 'Niveau de la mer {{level}} m'],
  // Of the pressure, in three hours.
  steepestFall: ['Max drop', 'Baisse max.'],
  steepestRise: ['Max rise', 'Hausse max.'],
});
