import { defineTexts } from '../core/i18n/texts';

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
    'The GRIB reads ~{{v}} kn high on average here — expect slightly less wind than forecast.',
    'Le GRIB annonce en moyenne ~{{v}} kn de trop ici : attendez un peu moins de vent que prévu.',
  ],
  interpLow: [
    'The GRIB reads ~{{v}} kn low on average here — expect slightly more wind than forecast.',
    'Le GRIB annonce en moyenne ~{{v}} kn de moins ici : attendez un peu plus de vent que prévu.',
  ],
});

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
  colorWind: ['Wind', 'Vent'],
  colorSpeed: ['Speed', 'Vitesse'],
  colorPressure: ['Pressure', 'Pression'],
  showPlanned: ['Planned route', 'Route prévue'],
  showWind: ['Wind arrows', 'Flèches de vent'],
  showWeatherField: ['Weather field', 'Champ de vent'],
  showXTE: ['XTE corridor', 'Couloir de route'],
  followBoat: ['Follow boat', 'Suivre le bateau'],
});
