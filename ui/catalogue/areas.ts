/**
 * Areas where passages begin and end, by English name. Each has its French name. An area within a single country also has the
 * id of that country's guide.
 */
const AREAS = {
  'ABC Islands': ['Îles ABC'],
  Alaska: ['Alaska', 'united-states'],
  Argentina: ['Argentine', 'argentina'],
  'Atlantic Canada': ['Canada atlantique', 'canada'],
  Australia: ['Australie', 'australia'],
  Azores: ['Açores', 'azores'],
  Bahamas: ['Bahamas', 'bahamas'],
  'Balearic Islands': ['Baléares', 'spain'],
  Bermuda: ['Bermudes', 'bermuda'],
  Brazil: ['Brésil', 'brazil'],
  'British Columbia': ['Colombie-Britannique', 'canada'],
  California: ['Californie', 'united-states'],
  'Canary Islands': ['Canaries', 'canary-islands'],
  'Cape Town': ['Le Cap', 'south-africa'],
  'Cape Verde': ['Cap-Vert', 'cape-verde-islands'],
  'Cocos Islands': ['Îles Cocos', 'australia'],
  'Cook Islands': ['Îles Cook', 'cook-islands'],
  'Easter Island': ['Île de Pâques', 'chile'],
  'Eastern Australia': ['Australie orientale', 'australia'],
  'Eastern South Africa': ['Afrique du Sud orientale', 'south-africa'],
  'English Channel': ['Manche'],
  'Falkland Islands': ['Malouines', 'falkland-islands'],
  'Faroe Islands': ['Féroé', 'faroe-islands'],
  Fiji: ['Fidji', 'fiji'],
  Florida: ['Floride', 'united-states'],
  'French Polynesia': ['Polynésie française', 'french-polynesia'],
  Galapagos: ['Galápagos', 'galapagos-islands'],
  'Gambier Islands': ['Gambier', 'french-polynesia'],
  Gibraltar: ['Gibraltar', 'gibraltar'],
  Greece: ['Grèce', 'greece'],
  Greenland: ['Groenland', 'greenland'],
  Hawaii: ['Hawaï', 'hawaii'],
  'Hong Kong': ['Hong Kong', 'hong-kong'],
  Iceland: ['Islande', 'iceland'],
  India: ['Inde', 'india'],
  Indonesia: ['Indonésie', 'indonesia'],
  Ireland: ['Irlande', 'ireland'],
  Jamaica: ['Jamaïque', 'jamaica'],
  Japan: ['Japon', 'japan'],
  'Lesser Antilles': ['Petites Antilles'],
  Madagascar: ['Madagascar', 'madagascar'],
  Madeira: ['Madère', 'madeira'],
  Malaysia: ['Malaisie', 'malaysia'],
  Maldives: ['Maldives', 'maldives'],
  Malta: ['Malte', 'malta'],
  Marquesas: ['Marquises', 'french-polynesia'],
  'Marshall Islands': ['Îles Marshall', 'marshall-islands'],
  'Mascarene Islands': ['Mascareignes'],
  Mauritius: ['Maurice', 'mauritius'],
  Mexico: ['Mexique', 'mexico'],
  Micronesia: ['Micronésie'],
  'New Caledonia': ['Nouvelle-Calédonie', 'new-caledonia'],
  'New Zealand': ['Nouvelle-Zélande', 'new-zealand'],
  'North America': ['Amérique du Nord'],
  'Northern Australia': ['Australie septentrionale', 'australia'],
  'Northern Spain': ['Espagne du Nord', 'spain'],
  Norway: ['Norvège', 'norway'],
  'Nova Scotia': ['Nouvelle-Écosse', 'canada'],
  Oman: ['Oman', 'oman'],
  Panama: ['Panama', 'panama'],
  Philippines: ['Philippines', 'philippines'],
  Portugal: ['Portugal', 'portugal'],
  'Saint Helena': ['Sainte-Hélène', 'saint-helena'],
  Scotland: ['Écosse', 'united-kingdom'],
  Seychelles: ['Seychelles', 'seychelles'],
  Singapore: ['Singapour', 'singapore'],
  'South Africa': ['Afrique du Sud', 'south-africa'],
  'Southern Caribbean': ['Caraïbes du Sud'],
  'Sri Lanka': ['Sri Lanka', 'sri-lanka'],
  Svalbard: ['Svalbard', 'norway'],
  Tahiti: ['Tahiti', 'french-polynesia'],
  Thailand: ['Thaïlande', 'thailand'],
  Tonga: ['Tonga', 'tonga'],
  Trinidad: ['Trinité', 'trinidad-and-tobago'],
  'US East Coast': ['Côte est des États-Unis', 'united-states'],
  Vanuatu: ['Vanuatu', 'vanuatu'],
  'Virgin Islands': ['Îles Vierges'],
  'West Africa': ['Afrique de l’Ouest'],
  'Western Australia': ['Australie occidentale', 'australia'],
  'Western Caribbean': ['Caraïbes de l’Ouest'],
  'Western Caribbean and Mexico': ['Caraïbes de l’Ouest et Mexique'],
} satisfies Record<string, readonly [french: string, country?: string]>;

/**
 * Follows the table by itself: satisfies checks the entries but keeps their keys as literal types,
 * so a new area joins this union and a misspelt name does not compile. A plain Record annotation
 * would turn the keys into any string.
 */
export type AreaName = keyof typeof AREAS;

/**
 * Narrows a string to AreaName, so that it can be passed to areaOf. The English name must match
 * exactly: "Azores" is an area, "azores" and "Açores" are not.
 */
export const isArea = (name: string): name is AreaName => name in AREAS;

/**
 * The form in which the rest of the program sees an area, since the table itself is not exported.
 */
export interface Area {
  /**
   * English comes first. The voyage page hands this pair directly to its text lookup, so the order
   * must stay.
   */
  text: readonly [english: string, french: string];
  /** Id of the country's guide; null for an area that spans several countries. */
  country: string | null;
}

/** Returns the name of an area in both languages and its country. */
export function areaOf(name: AreaName): Area {
  // The annotation widens the entry to a list of strings. Entries such as "ABC Islands" have one
  // element only, and the compiler would refuse to take a second from their exact type. If a
  // French name were absent, the English one would stand in for it.
  const [french = name, country]: readonly string[] = AREAS[name];
  // "Azores" gives the texts "Azores" and "Açores" with the country "azores", while "ABC Islands"
  // gives null, as its entry names no country. Several areas can share a guide: "Tahiti" and
  // "Marquesas" both lead to "french-polynesia", so a country's id does not tell which area was
  // meant.
  return { text: [name, french], country: country ?? null };
}
