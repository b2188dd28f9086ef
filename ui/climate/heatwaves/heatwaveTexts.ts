/*
 * Holds the heatwave wording shared by legend and overlay, each text as an English and French
 * pair, and maps category numbers to their names.
 */
import { defineTexts, type Text } from '../../core/i18n/texts';
import type { HeatwaveCategory } from './heatwaves';

/**
 * Names in double braces are filled from the values passed to `t`, so both languages and the
 * callers must use the same ones, such as `day` in `observed`.
 */
export const heatwaves = defineTexts({
  moderate: ['Moderate (I)', 'Modérée (I)'],
  strong: ['Strong (II)', 'Forte (II)'],
  severe: ['Severe (III)', 'Sévère (III)'],
  extreme: ['Extreme (IV)', 'Extrême (IV)'],
  area: ['Area: {{area}} km²', 'Surface : {{area}} km²'],
  extent: ['Extent: {{southWest}} to {{northEast}}', 'Étendue : {{southWest}} à {{northEast}}'],
  meanCategory: ['Mean category: {{mean}}', 'Catégorie moyenne : {{mean}}'],
  observed: ['Observed {{day}}', 'Observées le {{day}}'],
  source: [
    'NOAA Coral Reef Watch. Without colour: no heatwave, or ice, or not observed.',
    'NOAA Coral Reef Watch. Sans couleur : pas de vague de chaleur, ou glace, ou non observé.',
  ],
  missing: [
    'No heatwave data at the moment. The desktop program fetches them once a day.',
    'Pas de données sur les vagues de chaleur pour l’instant. Le programme de bureau les charge chaque jour.',
  ],
});

/**
 * The `Record` type demands a text for each category, so adding one to `HeatwaveCategory` fails to
 * compile until it is named here.
 */
export const CATEGORY_TEXTS: Readonly<Record<HeatwaveCategory, Text>> = {
  1: heatwaves.moderate,
  2: heatwaves.strong,
  3: heatwaves.severe,
  4: heatwaves.extreme,
};
