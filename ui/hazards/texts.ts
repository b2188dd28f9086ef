import { defineTexts } from '../core/i18n/texts';

export const cycloneLayer = defineTexts({
  layer: ['Cyclones', 'Cyclones'],
  tooltip: [
    'Active tropical cyclones — NHC/JTWC forecast cones, tracks & intensity',
    'Cyclones tropicaux actifs — cônes de prévision, trajectoires et intensité (NHC/JTWC)',
  ],
});

export const leeShoreLayer = defineTexts({
  layer: ['Lee Shore', 'Côte sous le vent'],
  tooltip: [
    'Lee shore detection — warns when wind pushes toward nearby coast',
    'Côte sous le vent — prévient quand le vent pousse vers une côte proche',
  ],
  hint: [
    'By the wind of your instruments. Small islands, rocks and reefs are missing in this coast: keep to the chart.',
    'Selon le vent de vos instruments. Petites îles, roches et récifs manquent dans cette côte : fiez-vous à la carte.',
  ],
});

export const steepSeaLayer = defineTexts({
  layer: ['Wind vs Current', 'Vent vs Courant'],
  tooltip: [
    'Tide rip detection — wind >15 kn opposing current >1 kn (breaking seas risk)',
    'Clapot de marée — vent >15 kn contre courant >1 kn (risque de mer déferlante)',
  ],
  hint: [
    'At the hour shown. Races are known in France and, close in, in the USA: elsewhere no mark in a race means nothing.',
    'À l’heure affichée. Les raz sont connus en France et, de près, aux États-Unis : ailleurs, un raz sans marque ne dit rien.',
  ],
});

export const orcaLayer = defineTexts({
  layer: ['Orcas', 'Orques'],
  tooltip: [
    'Orca sightings & vessel interactions — Portuguese Hydrographic Institute (ANavNet)',
    'Observations d’orques et interactions avec des navires — Institut hydrographique portugais (ANavNet)',
  ],
  hint: [
    'Portuguese waters only: no mark off Galicia, in the Strait or in Biscay means nothing.',
    'Eaux portugaises seulement : l’absence de marque en Galice, dans le Détroit ou en Gascogne ne dit rien.',
  ],
});

export const sargassumLayer = defineTexts({
  layer: ['Sargassum', 'Sargasses'],
  tooltip: [
    'Sargassum seaweed zones — NOAA satellite + CNRS seasonal forecast',
    'Zones de sargasses — satellite NOAA et prévision saisonnière du CNRS',
  ],
});
