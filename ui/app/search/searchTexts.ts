/*
 * Holds the texts of the search, each in English and then in French. The gap `{{goTo}}` has to
 * keep the same name in both languages, because it is filled in by name.
 */
import { defineTexts } from '../../core/i18n/texts';

export const search = defineTexts({
  placeholder: ['Search countries, harbours, routes…', 'Rechercher pays, ports, routes…'],
  none: [
    'Nothing on board has that name. Try the pilot guide, which also searches by type, country and coast, or {{goTo}}, which searches online.',
    'Rien à bord ne porte ce nom. Essayez le guide des ports, qui cherche aussi par type, pays et côte, ou {{goTo}}, qui cherche en ligne.',
  ],
  notAll: [
    'Some of the data on board could not be searched.',
    'Certaines données à bord n’ont pas pu être consultées.',
  ],
  also: ['The language model also suggests', 'Le modèle de langage propose aussi'],
});
