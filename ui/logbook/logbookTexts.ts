/*
 * Holds the texts of the logbook in English and French, grouped by the part of the interface that
 * uses them. Each entry is a pair with English first, and `{{…}}` marks a value that the caller
 * supplies by that name. Both languages of a pair need the same names, and renaming one means
 * changing the callers as well. Components import a group under the alias `texts`, so equal keys
 * in different groups don't clash.
 */
import { defineTexts } from '../core/i18n/texts';

/**
 * The direction of the error is in the words of `interpHigh` and `interpLow`, so `v` has to be
 * given without its sign: 3 reads "~3 kts high", while -3 would read "~-3 kts high".
 */
export const windValidation = defineTexts({
  title: ['Forecast vs logged wind', 'Vent prévu et vent relevé'],
  subtitle: [
    'Recorded wind compared to the loaded GRIB at {{count}} matching log points.',
    'Vent relevé comparé au GRIB chargé, en {{count}} points du journal.',
  ],
  speedBias: ['Speed bias', 'Biais de force'],
  speedRmse: ['Speed RMSE', 'Écart de force'],
  dirBias: ['Dir bias', 'Biais de direction'],
  dirRmse: ['Dir RMSE', 'Écart de direction'],
  interpHigh: [
    'The GRIB reads ~{{v}} kts high on average here — expect slightly less wind than forecast.',
    'Le GRIB annonce en moyenne ~{{v}} kts de trop ici : attendez un peu moins de vent que prévu.',
  ],
  interpLow: [
    'The GRIB reads ~{{v}} kts low on average here — expect slightly more wind than forecast.',
    'Le GRIB annonce en moyenne ~{{v}} kts de moins ici : attendez un peu plus de vent que prévu.',
  ],
});

/**
 * Shared by the list of past crossings and the dialog after a crossing. `deleted` is handed to
 * `offerUndo` as a pair, not yet translated. `gone` also appears when a single entry is left,
 * since a replay needs two. `noEfficiency` blames the waves alone, so it fits only if no entry has
 * a wave height.
 */
export const crossing = defineTexts({
  title: ['Crossing Summary', 'Bilan de la traversée'],
  history: ['Crossing History', 'Traversées passées'],
  distance: ['Distance', 'Distance'],
  duration: ['Duration', 'Durée'],
  avgSpeed: ['Avg speed', 'Vitesse moy.'],
  maxSpeed: ['Max speed', 'Vitesse max.'],
  avgWind: ['Avg wind', 'Vent moy.'],
  maxWind: ['Max wind', 'Vent max.'],
  polarEfficiency: ['Polar eff.', 'Rendement polaire'],
  noEfficiency: [
    'No polar efficiency: no waves were known on the way, and they slow the boat.',
    'Pas de rendement polaire : les vagues n’étaient pas connues en route, et elles freinent le bateau.',
  ],
  generating: ['Generating report…', 'Rédaction du bilan…'],
  close: ['Close', 'Fermer'],
  kept: ['Kept in the crossing history', 'Conservée dans les traversées passées'],
  delete: ['Delete summary', 'Supprimer le bilan'],
  gone: [
    'The entries of this crossing are no longer in the logbook.',
    'Les entrées de cette traversée ne sont plus dans le journal.',
  ],
  deleted: ['Crossing summary deleted', 'Bilan de traversée supprimé'],
});

/**
 * `counted` receives the `result` of `LearnFromCrossing` as it is, so its placeholders must keep
 * the names `count` and `all`. The form goes by `count`: 1 of 40 takes `one`, 12 of 40 takes
 * `other`, which matters for the French verb. In `otherBaseBody`, `former` is the polar of the
 * existing record, `count` its observations and `name` the polar that would replace it.
 * `nothingWhy` lists the conditions for an entry to count and has to change along with them.
 */
export const learning = defineTexts({
  learn: ['Correct the polar from this crossing', 'Corriger la polaire d’après cette traversée'],
  notUnderEngine: [
    'Don’t do this if the boat was under engine for hours and no sensor recorded it: those hours would count as sailed.',
    'À éviter après des heures au moteur qu’aucun capteur n’a signalées : elles compteraient comme faites à la voile.',
  ],
  learned: ['Polars updated with crossing data', 'Polaires mises à jour avec la traversée'],
  counted: {
    one: ['{{count}} of {{all}} entries counted.', '{{count}} entrée sur {{all}} a compté.'],
    other: ['{{count}} of {{all}} entries counted.', '{{count}} entrées sur {{all}} ont compté.'],
  },
  nothing: ['Nothing learned', 'Rien d’appris'],
  nothingWhy: [
    'Only entries under sail count, with heading and true wind measured on board, and with speed through the water and sea state known.',
    'Seules comptent les entrées sous voiles, avec cap et vent réel mesurés à bord, vitesse surface et état de la mer connus.',
  ],
  otherBase: ['Begin a new learned polar?', 'Commencer une nouvelle polaire apprise ?'],
  otherBaseBody: [
    'The one you have was learned for "{{former}}" ({{count}} entries). It would be replaced by one for "{{name}}".',
    'Celle que vous avez a été apprise pour « {{former}} » ({{count}} entrées). Elle serait remplacée par une nouvelle pour « {{name}} ».',
  ],
  begin: ['Begin a new one', 'En commencer une'],
  keepFormer: ['Keep the old one', 'Garder l’ancienne'],
});

/**
 * Some keys, such as `distance` and `avgSpeed`, also exist in `crossing`, with a wording of their
 * own: "Avg" here, "Avg speed" there. The history and the dialog therefore import this group under
 * its own name beside `texts`, and take from it the label of the button that starts a replay.
 */
export const replay = defineTexts({
  title: ['Crossing Replay', 'Traversée rejouée'],
  replay: ['Replay', 'Rejouer'],
  play: ['Play', 'Lecture'],
  pause: ['Pause', 'Pause'],
  position: ['Place in the crossing', 'Position dans la traversée'],
  avgSpeed: ['Avg', 'Moy.'],
  maxSpeed: ['Max', 'Max.'],
  distance: ['Distance', 'Distance'],
  routeComparison: ['Route comparison', 'Comparaison à la route'],
  actualDist: ['Actual', 'Parcouru'],
  plannedDist: ['Planned', 'Prévu'],
  delta: ['Delta', 'Écart'],
  /** The side of the route on which the boat was. */
  port: ['P', 'Bd'],
  starboard: ['S', 'Td'],
  colorMode: ['Color by', 'Colorer selon'],
  colorSpeed: ['Speed', 'Vitesse'],
  showPlanned: ['Planned route', 'Route prévue'],
  showWind: ['Wind arrows', 'Flèches de vent'],
  showWeatherField: ['Weather field', 'Champ de vent'],
  showXTE: ['XTE corridor', 'Couloir de route'],
  followBoat: ['Follow boat', 'Suivre le bateau'],
});
