import { defineTexts } from '../../core/i18n/texts';

/** The panel for a boat at anchor. */
export const atAnchorTexts = defineTexts({
  lies: ['The boat lies {{distance}} NM from {{name}}', 'Le bateau se trouve à {{distance}} NM de {{name}}'],
  better: ['Better protected anchorages', 'Mouillages mieux protégés'],
  searching: ['Searching...', 'Recherche...'],
  none: [
    'No better anchorage known nearby: there may be others.',
    'Aucun mouillage mieux protégé connu à proximité : il peut y en avoir d’autres.',
  ],
  ports: ['Nearby ports', 'Ports à proximité'],
  notJudged: ['entrance not judged', 'entrée non évaluée'],
  approximate: ['approximate position', 'position approximative'],
  show: ['Show {{name}} on the chart', 'Montrer {{name}} sur la carte'],
  lowestNote: [
    'Lowest protection in the next 24 h, with the weather forecast here.',
    'Protection la plus faible des 24 h à venir, avec le temps prévu ici.',
  ],
});
