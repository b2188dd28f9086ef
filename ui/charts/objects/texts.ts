import { defineTexts } from '../../core/i18n/texts';

export const layers = defineTexts({
  buoyage: ['Buoyage', 'Balisage'],
  buoyageTooltip: [
    'Buoys, beacons, lights and landmarks, from your own chart cells (S-57)',
    'Bouées, balises, feux et amers, tirés de vos propres cellules de cartes (S-57)',
  ],
  wrecks: ['Wrecks', 'Épaves'],
  wrecksTooltip: [
    'Wrecks, rocks and underwater obstructions, from your own chart cells (S-57)',
    'Épaves, roches et obstructions sous-marines, tirées de vos propres cellules de cartes (S-57)',
  ],
  regulation: ['Regulation', 'Réglement.'],
  regulationTooltip: [
    'Restricted areas, fairways, anchorages, cables and recommended tracks, from your own chart cells (S-57)',
    'Zones réglementées, chenaux, mouillages, câbles et voies recommandées, tirés de vos propres cellules de cartes (S-57)',
  ],
  ports: ['Ports Infra.', 'Ports Infra.'],
  portsTooltip: [
    'Harbour areas, berths, cranes, pilot boarding and rescue stations, from your own chart cells (S-57)',
    'Zones portuaires, postes à quai, grues, embarquement des pilotes et sauvetage, tirés de vos propres cellules de cartes (S-57)',
  ],
  zoom11: ['Zoom ≥ 11', 'Zoom ≥ 11'],
  zoom10: ['Zoom ≥ 10', 'Zoom ≥ 10'],
});

export const cellObjects = defineTexts({
  name: ['Marks, dangers and rules', 'Balises, dangers et règles'],
  noCharts: [
    'none yet. Convert official cells (S-57) under Settings, Charts.',
    'aucun pour l’instant. Convertissez des cellules officielles (S-57) sous Réglages, Cartes.',
  ],
  hatched: ['unknown in the hatched waters', 'inconnus dans les eaux hachurées'],
  unread: ['Not read: {{names}}', 'Non lu : {{names}}'],
});
