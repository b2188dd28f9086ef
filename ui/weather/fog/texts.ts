import { defineTexts } from '../../core/i18n/texts';

export const visibility = defineTexts({
  layer: ['Visibility', 'Visibilité'],
  layerTooltip: [
    'Visibility / fog forecast (Open-Meteo)',
    'Prévisions de visibilité / brouillard (Open-Meteo)',
  ],
  denseFog: ['Dense fog (<200m)', 'Brouillard dense (<200 m)'],
  fog: ['Fog (<1km)', 'Brouillard (<1 km)'],
  mist: ['Mist (<5km)', 'Brume (<5 km)'],
  haze: ['Haze (<10km)', 'Brume sèche (<10 km)'],
  good: ['Good (>10km)', 'Bonne (>10 km)'],
  unknown: ['Visibility unknown', 'Visibilité inconnue'],
});

export const thunder = defineTexts({
  layer: ['Lightning', 'Foudre'],
  layerTooltip: [
    'Thunderstorm risk from CAPE convective energy (Open-Meteo)',
    'Risque orageux d’après l’énergie convective CAPE (Open-Meteo)',
  ],
  zoomHint: ['Zoom ≥ 5', 'Zoom ≥ 5'],
  extreme: ['Extreme risk', 'Risque extrême'],
  high: ['High risk', 'Risque élevé'],
  moderate: ['Moderate risk', 'Risque modéré'],
  low: ['Low risk', 'Risque faible'],
  unknown: ['Thunderstorm risk unknown', 'Risque orageux inconnu'],
});
