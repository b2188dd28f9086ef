import { defineTexts } from '../../core/i18n/texts';

export const layers = defineTexts({
  buoyage: ['Buoyage', 'Balisage'],
  buoyageTooltip: [
    'Buoys, beacons, lights and landmarks, from your own chart cells (S-57)',
    'Bouées, balises, feux et amers, tirés de vos propres cellules de cartes (S-57)',
  ],
  zoom11: ['Zoom ≥ 11', 'Zoom ≥ 11'],
  zoom10: ['Zoom ≥ 10', 'Zoom ≥ 10'],
});

export const known = defineTexts({
  name: ['Marks, dangers and rules', 'Balises, dangers et règles'],
  noCharts: [
    'none yet. Convert official cells (S-57) under Settings, Charts.',
    'aucun pour l’instant. Convertissez des cellules officielles (S-57) sous Réglages, Cartes.',
  ],
  hatched: ['unknown in the hatched waters', 'inconnus dans les eaux hachurées'],
  unread: ['Not read: {{names}}', 'Non lu : {{names}}'],
});

export const objectFacts = defineTexts({
  source: ['Cell {{cell}} of {{date}}', 'Cellule {{cell}} du {{date}}'],
});

export const seamarks = defineTexts({
  category: ['Category', 'Catégorie'],
  buoy_lateral: ['Lateral buoy', 'Bouée latérale'],
  buoy_cardinal: ['Cardinal buoy', 'Bouée cardinale'],
  buoy_isolated: ['Isolated danger buoy', 'Bouée danger isolé'],
  buoy_safewater: ['Safe water buoy', 'Bouée eaux saines'],
  buoy_special: ['Special buoy', 'Bouée spéciale'],
  beacon_lateral: ['Lateral beacon', 'Balise latérale'],
  beacon_cardinal: ['Cardinal beacon', 'Balise cardinale'],
  beacon_isolated: ['Isolated danger beacon', 'Balise danger isolé'],
  beacon_safewater: ['Safe water beacon', 'Balise eaux saines'],
  beacon_special: ['Special beacon', 'Balise spéciale'],
  light: ['Light', 'Feu'],
  landmark: ['Landmark', 'Amer'],
  cardinal: ['Cardinal', 'Cardinale'],
  lateral: ['Lateral', 'Latérale'],
  colour: ['Colour', 'Couleur'],
  shape: ['Shape', 'Forme'],
  height: ['Height', 'Hauteur'],
  range: ['Range', 'Portée'],
  sector: ['from {{from}}° to {{to}}°', 'de {{from}}° à {{to}}°'],
});
