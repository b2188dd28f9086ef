/*
 * Holds the wording about ocean zones as pairs, English first and French second, with no logic of
 * its own. `zone` and `stats` word the pilot chart data, `zoneIntel` the briefing on a zone, and
 * `offlineSummary` the sentences that stand in for the model's text. Names in double braces are
 * slots for values, so a slot needs the same spelling in both languages and where its value is
 * supplied. `namedZones` differs from the other groups in that its keys are region ids, so
 * renaming a key there changes an id and not just a label.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * `pilotChartExplanation` and `estimates` tell the sailor which figures come from observations and
 * which are derived, so they have to change if the source of the data does. The slots of `tooltip`
 * carry no unit: speed 15 and gales 2 give "Wind: 15 kts | Force 7 or more: 2%", so the speed must
 * already be in knots and the share in percent, not a fraction.
 */
export const zone = defineTexts({
  noZoneSelected: ['No Zone Selected', 'Aucune zone choisie'],
  clickWindRose: [
    'Click a wind rose marker on the map to view pilot chart data for that ocean zone.',
    'Cliquez sur une rose des vents de la carte pour voir les données pilot chart de cette zone océanique.',
  ],
  pilotChartExplanation: [
    'Data from pilot charts — historical statistics of wind, waves, force 7 or more and calms compiled from decades of maritime observations.',
    'Données de pilot charts — statistiques historiques de vent, vagues, force 7 ou plus et calmes issues de décennies d’observations en mer.',
  ],
  estimates: [
    'Source: COADS climatology. Waves are estimated from the wind, currents from their usual course.',
    'Source : climatologie COADS. Les vagues sont estimées d’après le vent, les courants d’après leur cours habituel.',
  ],
  bestMonths: ['Best Months', 'Meilleurs mois'],
  isBestMonth: ['{{month}}, among the best', '{{month}}, parmi les meilleurs'],
  noData: ['No data available.', 'Aucune donnée disponible.'],
  tooltip: [
    'Wind: {{speed}} kts | Force 7 or more: {{gales}}%',
    'Vent : {{speed}} kts | Force 7 ou plus : {{gales}} %',
  ],
  rosesCovered: [
    'The forecast covers the chart here. Switch it off to see the usual winds.',
    'La prévision couvre la carte ici. Désactivez-la pour voir les vents habituels.',
  ],
  seasonal: ['(seasonal)', '(saisonnier)'],
});

/**
 * "Force 7 or more" is the same term as in `zone.tooltip`, and fits the limit of 28 knots from
 * which `windStatistics` counts gales. `sector` holds line breaks: NE with 62 and 15 reads "NE",
 * "62% frequency" and "15 kts avg" on three lines, if the place that shows it keeps the breaks.
 */
export const stats = defineTexts({
  bestSeason: ['Best Season', 'Meilleure saison'],
  waves: ['Waves (estimate)', 'Vagues (estimation)'],
  avg: ['avg', 'moy.'],
  calms: ['Calms', 'Calmes'],
  gales: ['Force 7 or more', 'Force 7 ou plus'],
  oceanCurrent: ['Ocean Current', 'Courant océanique'],
  windRose: ['Wind Rose', 'Rose des vents'],
  frequency: ['Frequency', 'Fréquence'],
  sector: [
    '{{direction}}\n{{percent}}% frequency\n{{speed}} kts avg',
    '{{direction}}\n{{percent}} % du temps\n{{speed}} kts en moyenne',
  ],
});

/**
 * Some numbers are part of the wording and not slots: the 7 days in `forecast7d` and the 100 NM in
 * `notAllPOIs`, which `offlineSummary` repeats in `harbours` and `noHarbour`. A new search radius
 * therefore means editing all three, in both languages. Slots may stand at different places in the
 * two languages, as in `hoursOld`: 5 gives "5 h old" but "il y a 5 h", so the text can't be built
 * by adding a fixed ending to the number.
 */
export const zoneIntel = defineTexts({
  title: ['Zone Intelligence', 'Intelligence de zone'],
  generate: ['Analyze zone', 'Analyser la zone'],
  gathering: ['Gathering zone data…', 'Collecte des données de zone…'],
  checking: ['Checking AI availability…', 'Vérification de l’IA…'],
  analyzing: ['Generating intelligence briefing…', 'Génération du briefing…'],
  refresh: ['Re-analyze', 'Ré-analyser'],
  failed: ['The zone could not be analysed', 'La zone n’a pas pu être analysée'],
  climate: ['Climate', 'Climat'],
  dangers: ['Dangers', 'Dangers'],
  bestWindow: ['Best window', 'Fenêtre optimale'],
  trend: ['Trend', 'Tendance'],
  forecast7d: ['7-Day Forecast', 'Prévisions 7 jours'],
  hoursOld: ['{{hours}} h old', 'il y a {{hours}} h'],
  monthlyScores: ['Monthly Scores', 'Scores mensuels'],
  nearbyPOIs: ['Nearby POIs ({{count}})', 'POIs proches ({{count}})'],
  notAllPOIs: [
    'Only the pilot guide is searched, within 100 NM. There may be more.',
    'Seul le guide des ports est consulté, dans un rayon de 100 NM. Il peut y en avoir plus.',
  ],
  aiAnalysis: ['AI Briefing', 'Briefing IA'],
});

/** The parts of the zone summary that replaces the language model's text when there is no model. */
export const offlineSummary = defineTexts({
  climate: [
    'Prevailing wind {{dir}} {{wind}} kts, waves {{waves}}m. Calms {{calms}}%, force 7 or more {{gales}}%.',
    'Vent dominant {{dir}} {{wind}} kts, vagues {{waves}} m. Calmes {{calms}} %, force 7 ou plus {{gales}} %.',
  ],
  galeZone: ['Force 7 or more ({{gales}}% of the time)', 'Force 7 ou plus ({{gales}} % du temps)'],
  roughSeas: ['{{sea}} ({{waves}}m)', '{{sea}} ({{waves}} m)'],
  noForecast: ['No forecast available.', 'Pas de prévisions disponibles.'],
  trend: [
    'Wind {{trend}} ({{first}}→{{last}} kts over {{days}}d).',
    'Vent {{trend}} ({{first}}→{{last}} kts sur {{days}} j).',
  ],
  increasing: ['increasing', 'en hausse'],
  decreasing: ['decreasing', 'en baisse'],
  stable: ['stable', 'stable'],
  nearby: ['Nearby POIs', 'POIs proches'],
  harbours: [
    '{{ports}} ports/marinas and {{anchorages}} anchorages are known within 100 NM. There may be more.',
    '{{ports}} ports/marinas et {{anchorages}} mouillages connus dans un rayon de 100 NM. Il peut y en avoir plus.',
  ],
  noHarbour: ['No harbour is known within 100 NM.', 'Aucun port connu dans un rayon de 100 NM.'],
  strongest: ['Up to {{strongest}} kts.', 'Jusqu’à {{strongest}} kts.'],
});

/** The names of the sailing regions. */
export const namedZones = defineTexts({
  'azores-high': ['Azores High', 'Anticyclone des Açores'],
  'bay-of-bengal': ['Bay of Bengal', 'Golfe du Bengale'],
  'cape-good-hope': ['Cape of Good Hope', 'Cap de Bonne-Espérance'],
  caribbean: ['Caribbean', 'Caraïbes'],
  'indian-ocean-trades': ['Indian Ocean Trades', 'Alizés de l’Océan Indien'],
  mediterranean: ['Mediterranean', 'Méditerranée'],
  'nat-trades': ['North Atlantic Trades', 'Alizés de l’Atlantique Nord'],
  'nat-westerlies': ['North Atlantic Westerlies', 'Vents d’ouest de l’Atlantique Nord'],
  'npac-trades': ['North Pacific Trades', 'Alizés du Pacifique Nord'],
  'roaring-forties-pac': ['Roaring Forties Pacific', 'Quarantièmes Rugissants Pacifique'],
  'sat-trades': ['South Atlantic Trades', 'Alizés de l’Atlantique Sud'],
  'spac-trades': ['South Pacific Trades', 'Alizés du Pacifique Sud'],
});
