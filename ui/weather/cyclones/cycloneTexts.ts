/*
 * Holds the wording of the cyclone layer in English and French: its legend, the names of
 * positions, cones and tracks, the alerts for a route, and the messages for lists that are empty,
 * old or incomplete. The entries are passed on as pairs and turned into words later:
 * useCycloneRun.tsx puts none, noneThen and notAll into the reason of a state, and for noneThen
 * the time to fill in beside it.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * Each entry is a pair, English first and French second; only the order tells the languages apart.
 * A name in double braces is filled from a value of the same name, so noneThen needs { time } from
 * its caller. Renaming a placeholder means changing both languages and the caller together.
 */
export const cyclones = defineTexts({
  legendTitle: ['Saffir-Simpson', 'Saffir-Simpson'],
  depression: ['TD: below 34 kts', 'TD : moins de 34 kts'],
  storm: ['TS: from 34 kts', 'TS : dès 34 kts'],
  hurricane: ['Cat {{n}}: from {{windKn}} kts', 'Cat {{n}} : dès {{windKn}} kts'],
  coneMeaning: [
    'The cone is where the centre may go in the coming days. Wind and sea reach far beyond it.',
    'Le cône montre où le centre peut aller ces prochains jours. Le vent et la mer s’étendent bien au-delà.',
  ],
  source: ['NHC and JTWC, through Esri', 'NHC et JTWC, par Esri'],
  position: ['Position of the centre', 'Position du centre'],
  cone: ['Forecast cone', 'Cône de prévision'],
  forecastTrack: ['Forecast track', 'Trajectoire prévue'],
  pastTrack: ['Track so far', 'Trajectoire passée'],
  unnamed: ['Unnamed cyclone', 'Cyclone sans nom'],
  routeAlert: [
    'Route crosses forecast cone of {{name}} ({{cat}})',
    'La route traverse le cône de prévision de {{name}} ({{cat}})',
  ],
  routeAlertPlain: [
    'Route crosses the forecast cone of {{name}}',
    'La route traverse le cône de prévision de {{name}}',
  ],
  onRoute: ['Cone on the route', 'Cône sur la route'],
  notJudged: [
    'Route not checked for {{names}}: no forecast cone received.',
    'Route non évaluée pour {{names}} : aucun cône de prévision reçu.',
  ],
  show: ['Show it', 'Le montrer'],
  none: [
    'No tropical cyclone is reported in any ocean.',
    'Aucun cyclone tropical n’est signalé sur aucun océan.',
  ],
  noneThen: [
    'No new list received. The list of {{time}} had no cyclone.',
    'Aucune nouvelle liste reçue. Celle du {{time}} n’avait aucun cyclone.',
  ],
  notAll: ['not everything could be renewed', 'tout n’a pas pu être actualisé'],
  oldAdvisory: ['The advisory is {{age}} old.', 'Le bulletin date de {{age}}.'],
  unknownAge: ['The age of the advisory is unknown.', 'L’âge du bulletin est inconnu.'],
  wind: ['Max wind', 'Vent max'],
  movement: ['Moving', 'Déplacement'],
  at: ['Position of', 'Position du'],
  forecast: ['Forecast track', 'Trajectoire prévue'],
  hurricaneWarning: ['Hurricane Warning', 'Alerte d’ouragan'],
  hurricaneWatch: ['Hurricane Watch', 'Veille d’ouragan'],
  stormWarning: ['Trop. Storm Warning', 'Alerte de tempête trop.'],
  stormWatch: ['Trop. Storm Watch', 'Veille de tempête trop.'],
  advice: ['Advisory', 'Avis'],
});
