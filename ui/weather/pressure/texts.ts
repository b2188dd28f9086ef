import { defineTexts } from '../../core/i18n/texts';

export const pressure = defineTexts({
  isobars: ['Isobars', 'Isobares'],
  isobarsTooltip: [
    'Pressure isobar lines, H/L centers and atmospheric fronts (Open-Meteo)',
    'Isobares, centres de pression (H/L) et fronts (Open-Meteo)',
  ],
  synoptic: ['Synoptic Isobars', 'Isobares synoptiques'],
  synopticTooltip: [
    'Full-map pressure isobars with H/L centers and fronts (zoom 3-10)',
    'Isobares de toute la carte, avec centres de pression et fronts (zoom 3-10)',
  ],
});

export const isobarLegend = defineTexts({
  title: ['Isobars & Fronts', 'Isobares & Fronts'],
  pressure: ['Pressure (hPa)', 'Pression (hPa)'],
  centers: ['Pressure centers', 'Centres de pression'],
  high: ['High', 'Anticyclone'],
  low: ['Low', 'Dépression'],
  fronts: ['Atmospheric fronts', 'Fronts atmosphériques'],
  coldFront: ['Cold front', 'Front froid'],
  warmFront: ['Warm front', 'Front chaud'],
  occludedFront: ['Occluded front', 'Front occlus'],
  spacing: ['4 hPa spacing', 'Espacement 4 hPa'],
});
