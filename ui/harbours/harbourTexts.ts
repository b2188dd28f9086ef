/*
 * Holds the texts for the cards, lists and pages of places, each as a pair with English first and
 * French second. Code picks an entry by its key and gets the wording through textsIn(language), as
 * findPlaces does. Only the order within a pair tells the languages apart, so a text that is the
 * same in both is still written twice. Names in double braces, such as {{name}}, are filled in
 * later and must be spelt alike in both languages. Texts that depend on a number have a pair for
 * `one` and another for `other`. Some tables are indexed by a place's type, so their keys must
 * match the data.
 */
import { defineTexts } from '../core/i18n/texts';
import { weatherNames } from '../core/i18n/weatherNames';

/** Types of the built-in places and of the sailor's own. */
export const poiTypes = defineTexts({
  port: ['Port', 'Port'],
  marina: ['Marina', 'Marina'],
  anchorage: ['Anchorage', 'Mouillage'],
  diving: ['Diving', 'Plongée'],
  danger: ['Danger', 'Danger'],
  poi: ['Point of Interest', 'Point d’intérêt'],
});

/** The card of a place, with its satellite view. */
export const place = defineTexts({
  openPage: ['Show all details', 'Afficher tous les détails'],
  approximate: ['Approximate position', 'Position approximative'],
  breaks: ['breaks in an onshore sea', 'déferle par mer du large'],
  cape: ['Cape', 'Cap'],
  island: ['Island', 'Île'],
  coastTown: ['Town on the coast · GeoNames', 'Ville côtière · GeoNames'],
  town: ['Town', 'Ville'],
  townOnly: [
    'The town’s position, from GeoNames. It needn’t have a harbour: see those nearby, and your chart.',
    'La position de la ville, d’après GeoNames. Elle n’a pas forcément de port : voyez ceux des environs et votre carte.',
  ],
  fromPortList: [
    'From an open list of ports: often the town, a mile or more from the harbour. Use your chart for the approach.',
    'D’une liste libre de ports : souvent la ville, à un mille ou plus du port. Pour l’approche, servez-vous de votre carte.',
  ],
  byHand: [
    'Placed by hand, accurate to about 0.3 miles. Use your chart for the approach.',
    'Placé à la main, à 0,3 mille près. Pour l’approche, servez-vous de votre carte.',
  ],
  satellite: ['Satellite', 'Satellite'],
  satelliteView: ['Satellite view of {{name}}', 'Vue satellite : {{name}}'],
  satelliteLoading: ['Fetching the picture…', 'Réception de l’image…'],
  satelliteFailed: [
    'The picture could not be loaded, and none is saved on board.',
    'L’image n’a pas pu être chargée, et aucune n’est enregistrée à bord.',
  ],
  globe: ['Google Earth', 'Google Earth'],
});

/** Types of OpenStreetMap's harbours. */
export const harbourTypes = defineTexts({
  marina: ['Marina', 'Marina'],
  anchorage: ['Anchorage', 'Mouillage'],
  harbour: ['Harbour', 'Port'],
  small_craft_facility: ['Small Craft', 'Plaisance'],
  other: ['Port', 'Port'],
});

/**
 * Separate from the labels in communityDetails, although several services occur in both. The
 * wording differs in places: pumpOut is “Pompage eaux usées” here but “Pompage” there, and the
 * keys differ too, such as `showers` here and `shower` there. A change here therefore doesn't
 * reach the pages of community points, and a key can't be carried from one table to the other
 * unchecked. Labels can be reworded freely, in both languages together, but a renamed key must be
 * renamed wherever it is looked up.
 */
export const harbourServices = defineTexts({
  fuel: ['Fuel', 'Carburant'],
  water: ['Water', 'Eau'],
  pumpOut: ['Pump-out', 'Pompage eaux usées'],
  electricity: ['Electricity', 'Électricité'],
  showers: ['Showers', 'Douches'],
  toilets: ['Toilets', 'Toilettes'],
  laundry: ['Laundry', 'Laverie'],
  slipway: ['Slipway', 'Cale'],
  crane: ['Crane', 'Grue'],
  wifi: ['WiFi', 'WiFi'],
});

/** The card of an OpenStreetMap harbour. */
export const harbourFacts = defineTexts({
  category: ['Category', 'Catégorie'],
  vhf: ['VHF', 'VHF'],
  channel: ['Ch {{vhf}}', 'Canal {{vhf}}'],
  depth: ['Depth', 'Profondeur'],
  capacity: ['Capacity', 'Capacité'],
  berths: {
    one: ['{{count}} berth', '{{count}} poste à quai'],
    other: ['{{count}} berths', '{{count}} postes à quai'],
  },
  operator: ['Operator', 'Exploitant'],
  phone: ['Phone', 'Téléphone'],
  web: ['Web', 'Web'],
  hours: ['Hours', 'Horaires'],
  services: ['Services', 'Services'],
  none: ['OpenStreetMap has no further details.', 'OpenStreetMap n’en dit pas plus.'],
});

/** The language model's guide to a harbour. */
export const portGuide = defineTexts({
  more: ['More info (AI)', 'Plus d’infos (IA)'],
  hide: ['Hide', 'Masquer'],
  waiting: ['The language model is writing…', 'Le modèle de langage écrit…'],
  nothing: ['Nothing more is known', 'Aucune info supplémentaire'],
  failed: ['The language model did not answer', 'Le modèle de langage n’a pas répondu'],
  byModel: [
    'Written by a language model: check it before you rely on it.',
    'Écrit par un modèle de langage : à vérifier avant de vous y fier.',
  ],
});

/** Types of community points. */
export const communityTypes = defineTexts({
  Marina: ['Marina', 'Marina'],
  Anchorage: ['Anchorage', 'Mouillage'],
  Hazard: ['Hazard', 'Danger'],
  Business: ['Business', 'Commerce'],
  BoatRamp: ['Boat Ramp', 'Cale'],
  Inlet: ['Inlet', 'Passe'],
  Bridge: ['Bridge', 'Pont'],
  Lock: ['Lock', 'Écluse'],
  Ferry: ['Ferry', 'Bac'],
  Dam: ['Dam', 'Barrage'],
});

/** The card of a community point. */
export const communityPoints = defineTexts({
  rating: ['Rating', 'Note'],
  diesel: ['Diesel', 'Gazole'],
  gas: ['Gas', 'Essence'],
  electric: ['Electric', 'Électrique'],
  restaurant: ['Restaurant', 'Restaurant'],
  slips: {
    one: ['{{count}} slip', '{{count}} poste à quai'],
    other: ['{{count}} slips', '{{count}} postes à quai'],
  },
  moorings: {
    one: ['{{count}} mooring', '{{count}} bouée'],
    other: ['{{count}} moorings', '{{count}} bouées'],
  },
  source: [
    'From the file activecaptain/pois.json of this installation',
    'Du fichier activecaptain/pois.json de cette installation',
  ],
});

/** The sidebar's lists and pages of places. */
export const browser = defineTexts({
  flyTo: ['Show {{name}} on the chart', 'Montrer {{name}} sur la carte'],
  showOnChart: ['Show on the chart', 'Montrer sur la carte'],
  nearby: ['Nearby', 'À proximité'],
  sea: ['Sea', 'Mer'],
  kind: ['Type', 'Type'],
  byCoast: ['Coast', 'Côte'],
  nearest: ['My position', 'Ma position'],
  searchHarbours: ['Search by name, type, country or coast…', 'Rechercher par nom, type, pays ou côte…'],
  noHarbours: [
    'No place in this list matches. The list isn’t complete.',
    'Aucun lieu de cette liste ne correspond. La liste n’est pas complète.',
  ],
  region: ['Region', 'Région'],
  rated: ['Rated', 'Notés'],
  unrated: ['Unrated', 'Sans note'],
  searchCommunity: ['Search community points…', 'Rechercher un point communautaire…'],
  noCommunity: ['No POIs matching your criteria.', 'Aucun point ne correspond à vos critères.'],
  ai: ['AI', 'IA'],
  enriched: ['Enriched', 'Enrichis'],
  notEnriched: ['Not enriched', 'Non enrichis'],
  related: ['Related', 'En rapport'],
  answer: ['Answer from these places', 'Réponse d’après ces lieux'],
});

/** The details on a community point's page. */
export const communityDetails = defineTexts({
  none: [
    'The file of this installation has no further details.',
    'Le fichier de cette installation n’en dit pas plus.',
  ],
  not: ['{{name}}: no', '{{name}} : non'],
  email: ['E-mail', 'E-mail'],
  address: ['Address', 'Adresse'],
  depth: ['Depth', 'Profondeur'],
  transient: ['Transient', 'Passage'],
  free: ['Free', 'Gratuit'],
  dockage: ['Dockage', 'Quais'],
  totalSlips: ['Total slips', 'Postes à quai'],
  loaMax: ['Max LOA', 'Longueur max'],
  beamMax: ['Max beam', 'Largeur max'],
  floating: ['Floating', 'Pontons flottants'],
  fixed: ['Fixed', 'Quais fixes'],
  secure: ['Secure', 'Accès sécurisé'],
  power30: ['30A', '30 A'],
  power50: ['50A', '50 A'],
  power100: ['100A', '100 A'],
  fuel: ['Fuel', 'Carburant'],
  diesel: ['Diesel', 'Gazole'],
  gas: ['Gas', 'Essence'],
  propane: ['Propane', 'Propane'],
  electric: ['Electric', 'Électrique'],
  ethanolFree: ['Ethanol-free', 'Sans éthanol'],
  mooring: ['Mooring', 'Bouées'],
  totalMoorings: ['Total moorings', 'Bouées'],
  dinghy: ['Dinghy', 'Annexe'],
  launch: ['Launch', 'Navette'],
  liveaboard: ['Liveaboard', 'Vie à bord'],
  navigation: ['Navigation', 'Navigation'],
  bridgeHeight: ['Bridge height', 'Hauteur du pont'],
  fixedBridge: ['Fixed bridge', 'Pont fixe'],
  current: weatherNames.current,
  amenities: ['Amenities', 'Commodités'],
  wifi: ['WiFi', 'WiFi'],
  shower: ['Shower', 'Douche'],
  laundry: ['Laundry', 'Laverie'],
  restaurant: ['Restaurant', 'Restaurant'],
  bar: ['Bar', 'Bar'],
  restroom: ['Restroom', 'Toilettes'],
  water: ['Water', 'Eau'],
  trash: ['Trash', 'Poubelles'],
  pets: ['Pets', 'Animaux'],
  lodging: ['Lodging', 'Hébergement'],
  transport: ['Transport', 'Transport'],
  boatRamp: ['Boat ramp', 'Cale'],
  services: ['Services', 'Services'],
  haulOut: ['Haul out', 'Sortie d’eau'],
  pumpOut: ['Pump out', 'Pompage'],
  mechanical: ['Mechanical', 'Mécanique'],
  electronics: ['Electronics', 'Électronique'],
  fiberglass: ['Fiberglass', 'Polyester'],
  rigging: ['Sails/Rigging', 'Voiles/Gréement'],
  bottomPainting: ['Bottom paint', 'Carénage'],
  welding: ['Welding', 'Soudure'],
  repair: ['Repair', 'Réparation'],
  storage: ['Storage', 'Hivernage'],
  towing: ['Towing', 'Remorquage'],
  charter: ['Charter', 'Location'],
  review: ['Review', 'Avis'],
  reviews: { one: ['{{count}} review', '{{count}} avis'], other: ['{{count}} reviews', '{{count}} avis'] },
});

/** The language model's text about a place, with pictures from the web. */
export const enrichment = defineTexts({
  enrich: ['Enrich with AI', 'Enrichir avec l’IA'],
  enriching: ['Enriching…', 'Enrichissement…'],
  title: ['AI Enrichment', 'Enrichissement IA'],
  clear: ['Clear AI enrichment', 'Effacer l’enrichissement IA'],
  failed: ['The language model did not answer', 'Le modèle de langage n’a pas répondu'],
  fetchSearch: ['Fetch web search (over 100 MB)', 'Télécharger la recherche web (+ de 100 Mo)'],
  startingSearch: ['Starting the search engine', 'Démarrage du moteur de recherche'],
  noSource: [
    'No source: nothing on board describes this place, and no web search answered.',
    'Aucune source : rien à bord ne décrit ce lieu, et aucune recherche web n’a répondu.',
  ],
  disclaimer: [
    'Written by a language model from the guide and the web: check on site what matters.',
    'Écrit par un modèle de langage d’après le guide et le web : vérifiez sur place ce qui compte.',
  ],
});

/** The translation of a place's description. */
export const translation = defineTexts({
  translate: ['Translate to English', 'Traduire en français'],
  original: ['Show original', 'Voir l’original'],
  translating: ['Translating…', 'Traduction…'],
  failed: ['The language model did not answer', 'Le modèle de langage n’a pas répondu'],
});
