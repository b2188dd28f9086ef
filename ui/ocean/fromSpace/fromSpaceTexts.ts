/*
 * Holds the wording of the satellite layers, their legends and the productivity classes. Each
 * entry is a pair, English first and French second, and components pass it to `t` to get the
 * reader's language. `scales` attaches the productivity names to its bounds and colours.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * The placeholder `{{day}}` is filled by `ValueHere` under the name `day`, so it must keep that
 * name in both languages.
 */
export const fromSpace = defineTexts({
  sshNoData: ['No SSH data at this point (land or coast)', 'Pas de donnée SSH ici (terre ou côte)'],
  geostrophic: ['geostrophic', 'géostrophique'],
  chlNoData: [
    'No chlorophyll data (land, coast or cloud cover)',
    'Pas de donnée de chlorophylle (terre, côte ou nuages)',
  ],
  chlFishZone: ['Productive fishing zone', 'Zone de pêche productive'],
  waiting: ['Fetching the value…', 'Chargement de la valeur…'],
  ofDay: ['As of {{day}}', 'Au {{day}}'],
  lower: ['Lower', 'Plus bas'],
  higher: ['Higher than usual', 'Plus haut que d’habitude'],
  little: ['Little', 'Peu'],
  much: ['Much', 'Beaucoup'],
  source: [
    'E.U. Copernicus Marine Service Information. Where there is no colour, nothing is known.',
    'E.U. Copernicus Marine Service Information. Sans couleur, rien n’est connu.',
  ],
});

/** Classes of biological productivity, by chlorophyll. */
export const productivity = defineTexts({
  oligotrophic: ['Oligotrophic', 'Oligotrophe'],
  low: ['Low productivity', 'Productivité faible'],
  moderate: ['Moderate', 'Modérée'],
  productive: ['Productive', 'Productive'],
  high: ['High productivity', 'Productivité élevée'],
  bloom: ['Bloom', 'Efflorescence'],
});
