import { defineTexts } from '../../core/i18n/texts';

export const split = defineTexts({
  layer: ['Split View', 'Vue partagée'],
  layerTooltip: [
    'Side-by-side weather comparison — compare wind vs waves, or different days',
    'Comparaison météo côte à côte — vent et vagues, ou deux jours différents',
  ],
  secondaryView: ['Compare View', 'Vue de comparaison'],
  copyFromPrimary: ['Copy settings from primary view', 'Copier les réglages de la vue principale'],
  link: ['Sync map position', 'Synchroniser les cartes'],
  unlink: ['Unsync map position', 'Désynchroniser les cartes'],
  close: ['Close split view', 'Fermer la vue partagée'],
  divider: ['Width of the two charts', 'Largeur des deux cartes'],
  noWeather: [
    'There is no weather to compare yet: draw a zone in the forecast panel, or open a GRIB file.',
    'Pas encore de météo à comparer : dessinez une zone dans le panneau des prévisions, ou ouvrez un GRIB.',
  ],
});
