import { defineTexts } from '../../core/i18n/texts';

export const search = defineTexts({
  placeholder: ['Search countries, harbours, routes…', 'Rechercher pays, ports, routes…'],
  none: [
    'Nothing on board has that name. The pilot guide also searches by type, country and coast, "Go to" over the network.',
    'Rien à bord ne porte ce nom. Le guide des ports cherche aussi par type, pays et côte, « Aller à » par le réseau.',
  ],
  notAll: ['Not all names on board could be searched.', 'Certains noms à bord n’ont pas pu être consultés.'],
  also: ['The language model also suggests', 'Le modèle de langage propose aussi'],
});
