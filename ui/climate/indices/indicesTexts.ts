/*
 * Holds the wording of the climate index legend, its map layer and the explanations there, each
 * text as a pair of English and French.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * The legend looks up `enso` and `nao` by the id of an index, so these keys must equal the values
 * of `ClimateIndexId`. `phaseText` and `monthsText` fill in `{{phase}}`, `{{first}}` and
 * `{{last}}`, which therefore need the same names in both languages. `high` and `low` tell the
 * strength of a pressure centre and not its pressure: `low` at the Azores High means a weaker
 * high. `usual` serves both the ocean area and the pressure centres, so its wording has to fit
 * both.
 */
export const indices = defineTexts({
  enso: ['Pacific', 'Pacifique'],
  nao: ['North Atlantic', 'Atlantique nord'],
  elNino: ['El Niño', 'El Niño'],
  laNina: ['La Niña', 'La Niña'],
  neutral: ['Neutral', 'Neutre'],
  positive: ['Positive phase', 'Phase positive'],
  negative: ['Negative phase', 'Phase négative'],
  strong: ['{{phase}}, strong', '{{phase}}, forte'],
  strongNino: ['{{phase}}, strong', '{{phase}}, fort'],
  waiting: ['Fetching the indices…', 'Chargement des indices…'],
  months: ['{{first}} to {{last}}', '{{first}} à {{last}}'],
  showOnMap: ['Show reference zone on map', 'Afficher la zone de référence'],
  source: ['NOAA Climate Prediction Center', 'NOAA Climate Prediction Center'],
  ninoZone: ['Niño 3.4', 'Niño 3.4'],
  ninoMeaning: [
    'Where the Pacific’s temperature is taken. El Niño: warmer here, with weaker trade winds. La Niña: cooler, with stronger ones.',
    'Là où la température du Pacifique est relevée. El Niño : plus chaud ici, alizés plus faibles. La Niña : plus froid, alizés plus forts.',
  ],
  azores: ['Azores High', 'Anticyclone des Açores'],
  iceland: ['Icelandic Low', 'Dépression d’Islande'],
  naoMeaning: [
    'Positive: both are stronger, and so are the westerlies between them. Negative: both are weaker, and lows pass farther south.',
    'Positive : les deux sont renforcés, comme les vents d’ouest entre eux. Négative : les deux sont affaiblis, et les dépressions passent plus au sud.',
  ],
  high: ['Stronger than usual', 'Plus fort que d’habitude'],
  low: ['Weaker than usual', 'Plus faible que d’habitude'],
  usual: ['As usual', 'Comme d’habitude'],
  warm: ['Warmer than usual', 'Plus chaud que d’habitude'],
  cool: ['Cooler than usual', 'Plus froid que d’habitude'],
});
