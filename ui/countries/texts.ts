/*
 * Holds the labels and short descriptions of the tabs about destinations, points of interest and
 * formalities, as pairs of English and French.
 */
import { defineTexts } from '../core/i18n/texts';

export const tabs = defineTexts({
  destinations: ['Destinations', 'Destinations'],
  destinationsDesc: [
    'Passages, countries, harbours and formalities',
    'Traversées, pays, ports et formalités',
  ],
  portsOfEntry: ['Ports of entry', 'Ports d’entrée'],
  poi: ['POI', 'POI'],
  poiDesc: ['Points of interest: places worth a stop', 'Points d’intérêt : lieux où faire escale'],
  countries: ['Countries', 'Pays'],
  clearance: ['Formalities', 'Formalités'],
});
