import { formatLetters } from '../core/i18n/format';
import type { ContentLanguage } from '../core/i18n/language';

/** French names of harbours and sea marks, where they differ. */
const FRENCH_NAMES: Readonly<Record<string, string>> = {
  'A Coruña': 'La Corogne',
  Bermuda: 'Bermudes',
  'Cabo Fisterra': 'Cap Finisterre',
  'Cabo de Gata': 'Cap de Gata',
  'Cabo de Palos': 'Cap de Palos',
  'Cape Blanco': 'Cap Blanco',
  'Cape Brett': 'Cap Brett',
  'Cape Cod': 'Cap Cod',
  'Cape Flattery': 'Cap Flattery',
  'Cape Hatteras': 'Cap Hatteras',
  'Cape Mendocino': 'Cap Mendocino',
  'Cape Point': 'Pointe du Cap',
  'Cape Race': 'Cap Race',
  'Cape Recife': 'Cap Recife',
  'Cape Sable': 'Cap de Sable',
  'Cape Town': 'Le Cap',
  Agulhas: 'Cap des Aiguilles',
  'Aves Island': 'Île Aves',
  'Boulari Pass': 'Passe de Boulari',
  Capel: 'Banc Capel',
  Chesapeake: 'Baie de Chesapeake',
  'Cocos Islands': 'Îles Cocos',
  Colombia: 'Colombie',
  Coruña: 'La Corogne',
  Comorin: 'Cap Comorin',
  'Diamond Rock': 'Rocher du Diamant',
  'Dixon Entrance': 'Entrée Dixon',
  Dominica: 'Dominique',
  'Dublin Bay': 'Baie de Dublin',
  'Eight Degree Channel': 'Canal du Huitième Degré',
  'Flinders Reef': 'Récif Flinders',
  'Florida Keys': 'Keys de Floride',
  Galapagos: 'Galápagos',
  'George Town, Cayman': 'George Town, Caïmans',
  'Grand Banks': 'Grands Bancs',
  'Great Channel': 'Grand Canal',
  'Great South Channel': 'Grand Canal du Sud',
  'Kadavu Passage': 'Passage de Kadavu',
  'Kaiwi Channel': 'Canal de Kaiwi',
  'Kauai Channel': 'Canal de Kauai',
  'Kap Farvel': 'Cap Farvel',
  Lizard: 'Cap Lizard',
  Marianas: 'Mariannes',
  Mauritius: 'Maurice',
  Mumbai: 'Bombay',
  Muscat: 'Mascate',
  'New Caledonia': 'Nouvelle-Calédonie',
  Newfoundland: 'Terre-Neuve',
  'Nine Degree Channel': 'Canal du Neuvième Degré',
  'North West Cape': 'Cap Nord-Ouest',
  Noumea: 'Nouméa',
  'Old Bahama Channel': 'Vieux canal de Bahama',
  'One and Half Degree Channel': 'Canal du Degré et Demi',
  'One Fathom Bank': 'Banc One Fathom',
  'Point Reyes': 'Pointe Reyes',
  'Port of Spain': 'Port-d’Espagne',
  'Providence Channel': 'Canal de Providence',
  'Sable Island': 'Île de Sable',
  'San Francisco Bar': 'Barre de San Francisco',
  'Santaren Channel': 'Canal de Santaren',
  Singapore: 'Singapour',
  'Sitka Sound': 'Baie de Sitka',
  "St John's": 'Saint-Jean de Terre-Neuve',
  'Timor Sea': 'Mer de Timor',
  Valletta: 'La Valette',
  'Windward Passage': 'Passage du Vent',
  Yucatan: 'Yucatán',
  'Yucatan Channel': 'Canal du Yucatán',
};

/** The direction in which a sea mark lies from the cape, island or reef that it is named after. */
const SIDE = / [NSEW]{1,2}$/;

/**
 * Whether a name is that of a sea mark, a position in open water: "Lizard S" lies south of the Lizard. Some variants of a
 * passage end at one, outside their harbour.
 */
export const isSeaMark = (name: string) => SIDE.test(name);

/** Returns the name of a harbour or sea mark in a language: "Lizard S" is "Cap Lizard S" in French. */
export function placeName(name: string, language: ContentLanguage): string {
  if (language === 'en') return name;
  const [, base = name, side = ''] = /^(.+?)( [NSEW]{1,2})?$/.exec(name) ?? [];
  return (FRENCH_NAMES[base] ?? base) + formatLetters(side, language);
}
