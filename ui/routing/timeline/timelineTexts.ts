import { defineTexts } from '../../core/i18n/texts';

/** Texts of the leg cards and the list of events. */
export const timeline = defineTexts({
  title: ['Crossing Timeline', 'Chronologie de la traversée'],
  legSummary: ['Leg Summary', 'Résumé des étapes'],
  roughestLegs: [
    'The {{shown}} roughest of {{all}} legs whose weather is known',
    'Les {{shown}} étapes les plus dures sur {{all}}, parmi celles dont la météo est connue',
  ],
  comfort: ['Comfort', 'Confort'],
  comfortAvg: ['avg', 'moy.'],
  comfortMin: ['min', 'min.'],
  events: ['What happens when', 'Ce qui se passe et quand'],
  aiInsights: ['AI Insights', 'Remarques de l’IA'],
  departure: ['Departure', 'Départ'],
  departureWind: ['Departure, {{wind}}', 'Départ, {{wind}}'],
  noWind: ['wind unknown', 'vent inconnu'],
  wind: ['wind {{from}} {{speed}} kts', 'vent {{from}} {{speed}} kts'],
  arrival: ['ETA — {{distance}} NM in {{duration}}', 'Arrivée — {{distance}} NM en {{duration}}'],
  windRises: ['Wind rises to {{speed}} kts, {{from}}', 'Le vent monte à {{speed}} kts, {{from}}'],
  windFalls: ['Wind drops to {{speed}} kts, {{from}}', 'Le vent baisse à {{speed}} kts, {{from}}'],
  crossSea: ['Cross sea {{angle}}° ({{risk}})', 'Mer croisée {{angle}}° ({{risk}})'],
  moderateRisk: ['moderate', 'modérée'],
  highRisk: ['high', 'dangereuse'],
  forecastEnd: [
    'The forecast ends: wind or sea unknown from here on',
    'Fin des prévisions : vent ou mer inconnus à partir d’ici',
  ],
  sunrise: ['Sunrise', 'Lever du soleil'],
  sunset: ['Sunset', 'Coucher du soleil'],
  beyondLimits: ['Beyond your limits', 'Au-delà de vos limites'],
  unknown: ['Weather not fully known', 'Météo pas entièrement connue'],
  unsure: ['If the forecast holds', 'Si les prévisions tiennent'],
  leastComfort: [
    'Comfort of the roughest hour: {{index}}/10',
    'Confort à l’heure la plus dure : {{index}}/10',
  ],
});

/** Texts of the timeline chart and its legend. */
export const passageTimeline = defineTexts({
  chart: ['The passage against time', 'La traversée dans le temps'],
  good: ['Good', 'Bon'],
  unsure: ['Good, but unsure', 'Bon, mais incertain'],
  moderate: ['Moderate', 'Moyen'],
  rough: ['Rough', 'Agité'],
  unknown: ['Unknown', 'Inconnu'],
  day: ['Day', 'Jour'],
  night: ['Night', 'Nuit'],
  highTide: ['High', 'PM'],
  lowTide: ['Low', 'BM'],
  strongest: [
    'Wind (kts) and sea (m): the strongest of each stretch.',
    'Vent (kts) et mer (m) : le plus fort de chaque tranche.',
  ],
  unsureHint: [
    'Unsure: the forecast is old, or has no gusts or no wave period.',
    'Incertain : prévisions anciennes, sans rafales ou sans période des vagues.',
  ],
  noTides: [
    'No high or low water is known at the waypoints.',
    'Aucune pleine ni basse mer connue aux waypoints.',
  ],
});
