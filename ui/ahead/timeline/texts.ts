import { defineTexts } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';

/** The section "Route Weather" with its comparison of departures. */
export const timeline = defineTexts({
  title: ['Route Weather', 'Météo de la route'],
  departureWindows: ['Departure Windows', 'Fenêtres de départ'],
  windowHint: [
    'Score 0–100: higher is better weather. Based on max wind & wave height along route.',
    'Score 0–100 : plus il est haut, meilleur est le temps. D’après le vent et les vagues maximum sur la route.',
  ],
  comparing: ['Reckoning the passage for each departure…', 'Calcul de la traversée pour chaque départ…'],
  fromHere: ['From here, now', 'D’ici, maintenant'],
  worst: ['Worst:', 'Au pire :'],
  arrives: ['Arrival {{time}}', 'Arrivée {{time}}'],
  score: ['Weather score', 'Note météo'],
  place: ['Place', 'Lieu'],
  between: ['{{from}} → {{to}}', '{{from}} → {{to}}'],
  onTheWay: ['{{from}} → {{to}}, worst', '{{from}} → {{to}}, au pire'],
  wind: weatherNames.wind,
  waves: weatherNames.waves,
  pressure: weatherNames.pressure,
  windLimit: ['Wind: your limit is {{limit}} kts', 'Vent : votre limite est de {{limit}} kts'],
  gustLimit: ['Gusts: your limit is {{limit}} kts', 'Rafales : votre limite est de {{limit}} kts'],
  wavesLimit: ['Waves: your limit is {{limit}} m', 'Vagues : votre limite est de {{limit}} m'],
  pressureLimit: ['Pressure: your limit is {{limit}} hPa', 'Pression : votre limite est de {{limit}} hPa'],
  good: ['good', 'bon'],
  moderate: ['moderate', 'moyen'],
  rough: ['rough', 'agité'],
  dangerous: ['dangerous', 'dangereux'],
  alertStorm: ['Gale or more (>33 kts)', 'Coup de vent ou plus (>33 kts)'],
  alertGale: ['Strong wind (>25 kts)', 'Vent frais à grand frais (>25 kts)'],
  alertHighSeas: ['Very rough sea (waves >4 m)', 'Mer très forte (vagues >4 m)'],
  alertRoughSeas: ['Rough seas (>2.5m waves)', 'Mer forte (vagues >2,5 m)'],
  alertLowPressure: ['Low pressure (<1000 hPa)', 'Basse pression (<1000 hPa)'],
});
