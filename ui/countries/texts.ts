import { defineTexts } from '../core/i18n/texts';

export const tabs = defineTexts({
  destinations: ['Destinations', 'Destinations'],
  destinationsDesc: ['Countries, harbours and formalities', 'Pays, ports et formalités'],
  portsOfEntry: ['Ports of entry', 'Ports d’entrée'],
  poi: ['POI', 'POI'],
  countries: ['Countries', 'Pays'],
  clearance: ['Formalities', 'Formalités'],
});
