import { defineTexts } from '../../core/i18n/texts';

export const leeShore = defineTexts({
  critical: ['CRITICAL — Lee Shore', 'CRITIQUE — Côte sous le vent'],
  warning: ['WARNING — Lee Shore', 'ATTENTION — Côte sous le vent'],
  info: ['Lee Shore Nearby', 'Côte sous le vent proche'],
  title: ['Lee Shore Warning', 'Alerte côte sous le vent'],
  coastDist: ['Coast', 'Côte'],
  coastBrg: ['Bearing', 'Relèvement'],
  windFrom: ['Wind from', 'Direction du vent'],
  angle: ['Wind/coast angle', 'Angle vent/côte'],
  onLand: ['Too close in to judge', 'Trop près de terre pour évaluer'],
  noWatch: ['No lee-shore watch', 'Aucune veille de côte sous le vent'],
  noWind: ['No true wind from the instruments.', 'Les instruments ne donnent pas de vent réel.'],
  noPlace: ['The boat’s position is unknown.', 'La position du bateau est inconnue.'],
  noLand: ['The coast isn’t loaded.', 'La côte n’est pas chargée.'],
  ofChart: ['for the chart’s centre', 'pour le centre de la carte'],
  reckoned: ['position estimated', 'position estimée'],
});
