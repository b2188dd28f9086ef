import { defineTexts } from '../core/i18n/texts';

/** Names of the tab, layer and panel, which load at the start. */
export const shelter = defineTexts({
  atAnchor: ['Protection', 'Protection'],
  tab: ['Shelter', 'Abri'],
  tabDesc: [
    'Find the nearest safe harbour or anchorage when conditions worsen',
    'Trouver le port ou le mouillage sûr le plus proche quand le temps se dégrade',
  ],
  layer: ['Shelter Route', 'Route d’abri'],
});
