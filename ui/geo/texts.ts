import { defineTexts } from '../core/i18n/texts';

export const zone = defineTexts({
  noZoneSelected: ['No Zone Selected', 'Aucune zone choisie'],
  clickWindRose: [
    'Click a wind rose marker on the map to view pilot chart data for that ocean zone.',
    'Cliquez sur une rose des vents de la carte pour voir les données pilot chart de cette zone océanique.',
  ],
  clickToAddWaypoints: [
    'Right-click on the map to add waypoints and plan your route.',
    'Clic droit sur la carte pour ajouter des waypoints et préparer votre route.',
  ],
  pilotChartExplanation: [
    'Data from pilot charts — historical statistics of wind, waves, gales and calms compiled from decades of maritime observations.',
    "Données de pilot charts — statistiques historiques de vent, vagues, coups de vent et calmes issues de décennies d'observations en mer.",
  ],
  estimates: [
    'Source: COADS climatology. Waves are estimated from the wind, currents from their usual course.',
    'Source : climatologie COADS. Les vagues sont estimées d’après le vent, les courants d’après leur cours habituel.',
  ],
  bestMonths: ['Best Months', 'Meilleurs mois'],
  isBestMonth: ['{{month}}, among the best', '{{month}}, parmi les meilleurs'],
  noData: ['No data available.', 'Aucune donnée disponible.'],
  tooltip: ['Wind: {{speed}} kts | Gales: {{gales}}%', 'Vent : {{speed}} kts | Coups de vent : {{gales}}%'],
  seasonal: ['(seasonal)', '(saisonnier)'],
});

export const stats = defineTexts({
  bestSeason: ['Best Season', 'Meilleure saison'],
  wind: ['Wind', 'Vent'],
  waves: ['Waves (estimate)', 'Vagues (estimation)'],
  avg: ['avg', 'moy.'],
  calms: ['Calms', 'Calmes'],
  gales: ['Gales', 'Coups de vent'],
  oceanCurrent: ['Ocean Current', 'Courant océanique'],
  windRose: ['Wind Rose', 'Rose des vents'],
  frequency: ['Frequency', 'Fréquence'],
});
