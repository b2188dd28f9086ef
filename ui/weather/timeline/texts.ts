import { defineTexts } from '../../core/i18n/texts';

export const timeline = defineTexts({
  title: ['Route Weather', 'Météo de la route'],
  avgSpeed: ['Avg speed', 'Vitesse moy.'],
  noData: ['No weather data along route', 'Aucune donnée météo le long de la route'],
  departureWindows: ['Departure Windows', 'Fenêtres de départ'],
  windowHint: [
    'Score 0–100: higher is better weather. Based on max wind & wave height along route.',
    'Score 0–100 : plus il est haut, meilleur est le temps. D’après le vent et les vagues maximum sur la route.',
  ],
  now: ['Now', 'Maintenant'],
  unknownWindow: ['Weather not known all the way', 'Météo inconnue sur une partie de la route'],
  filledUp: [
    '* Where the file ends, the Open-Meteo forecast stands in.',
    '* Au-delà du fichier, la prévision Open-Meteo prend le relais.',
  ],
  localTime: [
    'Times of arrival on this computer’s clock, {{zone}}.',
    'Heures d’arrivée à l’horloge de cet ordinateur, {{zone}}.',
  ],
  waypoint: ['Waypoint', 'Waypoint'],
  arrival: ['Arrival', 'Arrivée'],
  wind: ['Wind', 'Vent'],
  waves: ['Waves', 'Vagues'],
  pressure: ['Pressure', 'Pression'],
  comfort: ['Comfort', 'Confort'],
  good: ['good', 'bon'],
  moderate: ['moderate', 'moyen'],
  rough: ['rough', 'agité'],
  dangerous: ['dangerous', 'dangereux'],
  alertStorm: ['Storm force winds (>33 kts)', 'Vent de tempête (>33 kts)'],
  alertGale: ['Gale warning (>25 kts)', 'Avis de coup de vent (>25 kts)'],
  alertHighSeas: ['High seas (>4m waves)', 'Mer grosse (vagues >4m)'],
  alertRoughSeas: ['Rough seas (>2.5m waves)', 'Mer forte (vagues >2,5m)'],
  alertLowPressure: ['Low pressure (<1000 hPa)', 'Basse pression (<1000 hPa)'],
});
