import { defineTexts } from '../../core/i18n/texts';

/** The pressure trend in the tab "Barometer". */
export const barometric = defineTexts({
  title: ['Barometric Trend', 'Tendance barométrique'],
  current: ['Now', 'Maintenant'],
  unit: ['hPa', 'hPa'],
  loading: ['Fetching the pressure at {{place}}', 'Chargement de la pression à {{place}}'],
  failed: ['No forecast received', 'Aucune prévision reçue'],
  noPressure: [
    'The forecast has no pressure for this hour.',
    'La prévision n’a pas de pression pour cette heure.',
  ],
  measuredFall: [
    'The barometer on board has fallen by {{fall}} hPa in 3 hours, more than forecast: trust it',
    'Le baromètre du bord a baissé de {{fall}} hPa en 3 heures, plus que prévu : fiez-vous à lui',
  ],
  fallingVeryRapidly: ['Bomb cyclone territory — storm imminent', 'Chute explosive — tempête imminente'],
  fallingRapidly: [
    'Rapid drop — gale likely within 12-24h',
    'Chute rapide — coup de vent probable sous 12 à 24 h',
  ],
  fallingSlowly: ['Pressure falling — weather deteriorating', 'Pression en baisse — le temps se dégrade'],
  steady: ['Stable — no significant change expected', 'Stable — pas de changement notable attendu'],
  risingSlowly: ['Pressure rising — weather improving', 'Pression en hausse — le temps s’améliore'],
  risingRapidly: ['Post-frontal rise — squall risk', 'Hausse post-frontale — risque de grains'],
});
