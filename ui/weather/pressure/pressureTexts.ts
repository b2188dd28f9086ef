/*
 * Holds the English and French wording of the pressure chart, as three tables for its legend, its
 * analysis panel and its written summary. Every entry is a pair with English first and French
 * second. Names in double braces are places for values that the caller passes along with the
 * entry, so a name has to be spelt the same in both languages and in the calling code. The entries
 * of the summary are put in order and joined in `offlineSynopticSummary`.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * `spacing` has its 4 hPa written into both texts instead of taking a value, so another spacing of
 * the isobars means editing both.
 */
export const isobarLegend = defineTexts({
  title: ['Isobars & Fronts', 'Isobares & Fronts'],
  pressure: ['Pressure (hPa)', 'Pression (hPa)'],
  centers: ['Pressure centers', 'Centres de pression'],
  high: ['High', 'Anticyclone'],
  low: ['Low', 'Dépression'],
  fronts: ['Atmospheric fronts', 'Fronts atmosphériques'],
  coldFront: ['Cold front', 'Front froid'],
  warmFront: ['Warm front', 'Front chaud'],
  occludedFront: ['Occluded front', 'Front occlus'],
  spacing: ['4 hPa spacing', 'Espacement 4 hPa'],
});

/**
 * Only `old` takes a value. Its sentence has no unit, so `age` must bring one, as in "9 h".
 */
export const isobarAnalysis = defineTexts({
  gathering: ['Reading pressure field...', 'Lecture du champ de pression...'],
  noData: ['No pressure data here at this time.', 'Pas de données de pression ici à cette heure.'],
  old: ['Forecast {{age}} old', 'Prévision vieille de {{age}}'],
  offline: ['LLM offline — heuristic analysis', 'LLM hors ligne — analyse heuristique'],
});

/**
 * Headings carry no markdown here, because the summary puts "## " before them, but the asterisks
 * around the strongest wind are markdown for bold. `active`, `oldWithin`, `betweenUnknown`,
 * `favorable` and `knownWithin` are alternatives, of which a summary shows one. The last four
 * entries are in lower case because they are joined with commas into `what` of `unknown`. That
 * line also goes into the French figures for the language model, so a change of it alters the
 * prompt too.
 */
export const synopticSummary = defineTexts({
  situation: ['Synoptic Situation', 'Situation synoptique'],
  pressure: [
    'Pressure {{min}}–{{max}} hPa. Average gradient {{gradient}} hPa/°.',
    'Pression {{min}}–{{max}} hPa. Gradient moyen {{gradient}} hPa/°.',
  ],
  high: ['High ({{hPa}} hPa) at {{place}}.', 'Anticyclone ({{hPa}} hPa) à {{place}}.'],
  low: ['Low ({{hPa}} hPa) at {{place}}.', 'Dépression ({{hPa}} hPa) à {{place}}.'],
  fronts: ['Fronts & Troughs', 'Fronts et thalwegs'],
  frontCount: [
    '{{count}} front segments detected ({{cold}} cold, {{warm}} warm, {{occluded}} occluded).',
    '{{count}} segments frontaux détectés ({{cold}} froid, {{warm}} chaud, {{occluded}} occlus).',
  ],
  frontsUnknown: [
    'Fronts unknown: they need an hour instead of a whole day, a closer view and air temperatures in the forecast.',
    'Fronts inconnus : il faut une heure au lieu d’un jour entier, une vue plus proche et la température de l’air.',
  ],
  wind: ['Wind Expectations', 'Vent attendu'],
  strongest: [
    'Strongest wind: **{{wind}} kts** from {{from}}, Bft {{force}} ({{name}}), at {{place}}.',
    'Vent le plus fort : **{{wind}} kts**, secteur {{from}}, Bft {{force}} ({{name}}), à {{place}}.',
  ],
  strongestOnRoute: [
    'Strongest wind on the route: **{{wind}} kts** from {{from}}, Bft {{force}} ({{name}}), at {{place}}.',
    'Vent le plus fort sur la route : **{{wind}} kts**, secteur {{from}}, Bft {{force}} ({{name}}), à {{place}}.',
  ],
  windUnknown: ['The wind is unknown here.', 'Le vent est inconnu ici.'],
  wideApart: [
    'The points of this view lie {{miles}} NM apart, and between them it can blow harder. Zoom in to see more.',
    'Les points de cette vue sont espacés de {{miles}} NM : le vent peut être plus fort entre eux. Zoomez pour en voir plus.',
  ],
  advice: ['Sailing Recommendations', 'Recommandations navigation'],
  route: ['Route "{{name}}" ({{count}} waypoints).', 'Route « {{name}} » ({{count}} waypoints).'],
  active: [
    'Active conditions. Monitor frontal passages. Plan for shelter.',
    'Conditions actives. Surveiller les passages frontaux. Prévoir un abri.',
  ],
  oldWithin: [
    'In this old forecast, everything stays within your limits. Get a newer one before you rely on it.',
    'D’après cette prévision ancienne, tout reste dans vos limites. Prenez-en une plus récente avant de vous y fier.',
  ],
  betweenUnknown: [
    'At the data points in this view, everything stays within your limits. Zoom in before you rely on it.',
    'Aux points de cette vue, tout reste dans vos limites. Zoomez avant de vous y fier.',
  ],
  favorable: ['Favorable sailing conditions.', 'Conditions favorables à la navigation.'],
  knownWithin: ['What is known stays within your limits.', 'Ce qui est connu reste dans vos limites.'],
  unknown: ['Not known everywhere: {{what}}.', 'Pas connu partout : {{what}}.'],
  windName: ['wind', 'vent'],
  gusts: ['gusts', 'rafales'],
  waves: ['waves', 'vagues'],
  pressureName: ['pressure', 'pression'],
});
