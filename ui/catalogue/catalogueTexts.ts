/*
 * Holds the catalogue's wording as pairs, English first and French second, in one table for each
 * page or subject. Code looks an entry up through a text function and passes the values for its
 * `{{…}}` placeholders, as `routeName` does with `from` and `to`, so both languages must keep the
 * names that callers use. Entries that depend on a count have the forms `one` and `other`, each
 * with its own pair. Some figures are plain wording: the 30 NM in `along` matches
 * `ROUTE_POI_RADIUS_NM` in `findPOIsAlongRoute.ts` and has to change with it.
 */
import { defineTexts } from '../core/i18n/texts';
import type { Danger, OceanId, PassageTag, PlanType } from './passages';
import type { RouteScoreLevel } from './routeScore';

/** For the lists and pages of both passages and voyages. */
export const catalogue = defineTexts({
  passage: ['Passage', 'Traversée'],
  voyage: ['Voyage', 'Grand voyage'],
  fromTo: ['{{from}} to {{to}}', '{{from}} vers {{to}}'],
  searchPassages: ['Search place or passage…', 'Rechercher un lieu ou une traversée…'],
  searchVoyages: ['Search place or voyage…', 'Rechercher un lieu ou un voyage…'],
  noPassages: [
    'No passage matches. Clear the search or a filter.',
    'Aucune traversée ne correspond. Effacez la recherche ou un filtre.',
  ],
  noVoyages: [
    'No voyage matches. Clear the search or a filter.',
    'Aucun voyage ne correspond. Effacez la recherche ou un filtre.',
  ],
  ocean: ['Ocean', 'Océan'],
  season: ['Season', 'Saison'],
  inSeason: ['In season', 'En saison'],
  stormy: ['Storms', 'Tempêtes'],
  offSeason: ['Off season', 'Hors saison'],
  stormSeason: ['Tropical storms', 'Tempêtes tropicales'],
  kind: ['Kind of voyage', 'Type de voyage'],
  byScore: ['Best in {{month}}', 'Pour {{month}}'],
  byDistance: ['Longest', 'Distance'],
  byVariants: ['Most variants', 'Variantes'],
  ways: {
    one: ['{{count}} variant', '{{count}} variante'],
    other: ['{{count}} variants', '{{count}} variantes'],
  },
  passages: {
    one: ['{{count}} passage', '{{count}} traversée'],
    other: ['{{count}} passages', '{{count}} traversées'],
  },
  bestTime: ['Set out', 'Partir'],
  rare: ['rare', 'rares'], // tropical storms, where they have no season
  distance: ['Distance', 'Distance'],
  stormsNow: [
    'In {{month}} tropical storms can pass here',
    'En {{month}}, des tempêtes tropicales peuvent passer ici',
  ],
  galesNow: [
    'In {{month}} force 7 or more blows up to {{percent}} % of the time on this way',
    'En {{month}}, force 7 ou plus jusqu’à {{percent}} % du temps sur cette route',
  ],
  forPlanning: [
    'For planning: check every leg on the chart. The ways keep clear of the coast, but know no depths and few reefs.',
    'Pour préparer : vérifiez chaque étape sur la carte marine. Les routes évitent la côte, mais ignorent les fonds et bien des récifs.',
  ],
});

/**
 * Texts for the page of one passage. `scoreOf` and `scoreOfBoat` are whole sentences that differ
 * only in the part about the boat, so a change of wording in one belongs in the other too. The
 * sign in `more` is part of the text: a caller passes 3, not "+3", to get "+3 more".
 */
export const passagePage = defineTexts({
  use: ['Use as my route', 'En faire ma route'],
  parts: ['About this passage', 'Sur cette traversée'],
  waysTab: ['Variants', 'Variantes'],
  stopoversTab: ['Stopovers', 'Escales'],
  harboursTab: ['Harbours', 'Ports'],
  compare: ['All on the chart', 'Toutes sur la carte'],
  noWay: [
    'A general description: the catalogue has no route for it.',
    'Une présentation générale : le catalogue n’a pas de route pour elle.',
  ],
  atSea: {
    one: ['{{count}} waypoint at sea', '{{count}} waypoint en mer'],
    other: ['{{count}} waypoints at sea', '{{count}} waypoints en mer'],
  },
  endsAtMark: [
    'This variant ends in open water, at {{marks}}. From there to the harbour, follow the chart and the pilot book.',
    'Cette route s’arrête en eau libre, à {{marks}}. De là au port, suivez la carte et les instructions nautiques.',
  ],
  usedIn: ['Voyages with this passage', 'Grands voyages avec cette traversée'],
  scoreOf: [
    'Season {{season}} · Wind and sea {{conditions}}',
    'Saison {{season}} · Vent et mer {{conditions}}',
  ],
  scoreOfBoat: [
    'Season {{season}} · Wind and sea {{conditions}} · Your boat {{boat}}',
    'Saison {{season}} · Vent et mer {{conditions}} · Votre bateau {{boat}}',
  ],
  inMonth: ['In {{month}}', 'En {{month}}'],
  noScore: ['no figures', 'pas de chiffres'],
  related: ['Passages', 'Traversées'],
  more: ['+{{count}} more', '+{{count}} autres'],
});

/**
 * Texts for the search for stops on the way. Units are part of the wording, so callers pass bare
 * numbers: `nm` 900 and `longest` 400 make `total` read "900 NM in all, up to 400 NM without a
 * stop". `looking`, `none` and `notNeeded` tell apart a search that still runs, one that found
 * nothing, and a daily distance that makes stops needless.
 */
export const stopovers = defineTexts({
  maxDaily: ['At most {{nm}} NM a day', 'Au plus {{nm}} NM par jour'],
  looking: ['Looking for ports of entry on the way…', 'Recherche des ports d’entrée en chemin…'],
  none: ['No port of entry lies near the way', 'Aucun port d’entrée près de la route'],
  notNeeded: ['With so many miles a day no stop is needed', 'À ce rythme, aucune escale n’est nécessaire'],
  total: [
    '{{nm}} NM in all, up to {{longest}} NM without a stop',
    '{{nm}} NM au total, jusqu’à {{longest}} NM sans escale',
  ],
  stop: ['After {{nm}} NM · port of entry', 'Après {{nm}} NM · port d’entrée'],
  day: ['day {{day}} at sea', 'jour {{day}} en mer'],
});

/** The list of harbours along a passage or voyage. */
export const along = defineTexts({
  count: {
    one: [
      '{{count}} harbour within 30 NM, the nearest first',
      '{{count}} port à moins de 30 NM, le plus proche d’abord',
    ],
    other: [
      '{{count}} harbours within 30 NM, the nearest first',
      '{{count}} ports à moins de 30 NM, les plus proches d’abord',
    ],
  },
  none: ['No known harbour within 30 NM of the way', 'Aucun port connu à moins de 30 NM de la route'],
  off: ['{{nm}} NM off', 'à {{nm}} NM'],
});

/**
 * Texts for the page of one voyage. The 6 kts in `reckoned` are fixed wording and not a
 * placeholder, so they have to agree with the speed that the days are calculated with. At 6 kts
 * round the clock a boat makes 144 NM a day, and 1,440 NM take 10 days.
 */
export const voyagePage = defineTexts({
  legs: ['Legs', 'Étapes'],
  noPassage: [
    'The catalogue has no passage for this leg: plan it as a route of your own.',
    'Le catalogue n’a pas de traversée pour cette étape : préparez-la comme une route à vous.',
  ],
  days: { one: ['{{count}} day', '{{count}} jour'], other: ['{{count}} days', '{{count}} jours'] },
  reckoned: [
    'Days at 6 kts. Miles are the average of a passage’s variants.',
    'Jours à 6 kts. Les milles sont la moyenne des variantes d’une traversée.',
  ],
  noStorms: ['Outside the storm season', 'Hors saison cyclonique'],
  stormsIn: ['Tropical storms possible: {{season}}', 'Tempêtes tropicales possibles : {{season}}'],
  openPassage: ['Open passage {{name}}', 'Ouvrir la traversée {{name}}'],
  openCountry: ['Open the country’s page', 'Ouvrir la page du pays'],
  harbours: ['Harbours on the way', 'Ports en chemin'],
});

/**
 * `satisfies` makes the compiler compare the keys with `RouteScoreLevel`: a level added there does
 * not compile until it has a text here, and a misspelt key is refused. Unlike a type annotation,
 * it leaves the exact keys visible to `defineTexts`.
 */
export const levels = defineTexts({
  excellent: ['Excellent', 'Excellent'],
  good: ['Good', 'Bon'],
  fair: ['Fair', 'Moyen'],
  poor: ['Poor', 'Mauvais'],
} satisfies Record<RouteScoreLevel, readonly [string, string]>);

/**
 * The keys are the tag values themselves, hyphens included, so a tag can be used directly as the
 * index. Renaming one means renaming it in `PassageTag` as well.
 */
export const tags = defineTexts({
  eastbound: ['Eastbound', 'Vers l’est'],
  'ice-risk': ['Ice', 'Glaces'],
  'tropical-storms': ['Tropical storms', 'Tempêtes tropicales'],
  westbound: ['Westbound', 'Vers l’ouest'],
} satisfies Record<PassageTag, readonly [string, string]>);

/**
 * `ice` reads the same as `ice-risk` in `tags`, but `Danger` and `PassageTag` are separate unions
 * with different keys. A value of one finds no ice text in the table of the other.
 */
export const dangers = defineTexts({
  ice: ['Ice', 'Glaces'],
  attacks: ['Attacks', 'Attaques'],
} satisfies Record<Danger, readonly [string, string]>);

/**
 * `circumnavigation` counts as an `OceanId` although it is no single ocean, so it needs a label
 * beside the real ones.
 */
export const oceans = defineTexts({
  atlantic: ['Atlantic', 'Atlantique'],
  pacific: ['Pacific', 'Pacifique'],
  'indian-ocean': ['Indian Ocean', 'Océan Indien'],
  circumnavigation: ['Round the world', 'Tour du monde'],
} satisfies Record<OceanId, readonly [string, string]>);

/**
 * The shape of a voyage, as opposed to its ocean. `rtw` has the same wording as `circumnavigation`
 * in `oceans`, but the two are looked up separately, so rewording one leaves the other as it was.
 */
export const planTypes = defineTexts({
  linear: ['One way', 'Aller simple'],
  circular: ['Round trip', 'En boucle'],
  rtw: ['Round the world', 'Tour du monde'],
} satisfies Record<PlanType, readonly [string, string]>);

/** Roles of waypoints, in their tooltips on the chart. */
export const marks = defineTexts({
  departure: ['Departure', 'Départ'],
  intermediate: ['Waypoint', 'Waypoint'],
  arrival: ['Arrival', 'Arrivée'],
});
