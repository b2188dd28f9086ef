/*
 * Defines the names, tooltips and hints of the hazard layers, one constant per layer, with the
 * English wording first and the French second. A change of meaning has to be made in both. The
 * hints say where the data ends, so that a chart without marks isn't taken for the absence of
 * danger.
 */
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
    'Uses the wind from your instruments. This coastline lacks rocks, reefs and banks: rely on the chart.',
    'Selon le vent de vos instruments. Roches, récifs et bancs manquent sur ce trait de côte : fiez-vous à la carte.',
  ],
});

/**
 * The 15 and 1 kts are plain text here, and equal the limits of the severe risk in `RISKS` of
 * windAgainstCurrent.ts. A change there doesn't reach these sentences, so both languages must be
 * edited with it.
 */
export const steepSeaLayer = defineTexts({
  layer: ['Wind vs Current', 'Vent vs Courant'],
  tooltip: [
    'Tide rip detection — wind >15 kts opposing current >1 kts (breaking seas risk)',
    'Clapot de marée — vent >15 kts contre courant >1 kts (risque de mer déferlante)',
  ],
  hint: [
    'At the hour shown. Tidal races are covered in France and, zoomed in, in the USA: elsewhere, a race without a mark can still be dangerous.',
    'À l’heure affichée. Les raz sont connus en France et, en zoomant, aux États-Unis : ailleurs, un raz sans marque peut être dangereux.',
  ],
});

/**
 * The hint names the neighbouring waters because the source covers only Portugal.
 */
export const orcaLayer = defineTexts({
  layer: ['Orcas', 'Orques'],
  tooltip: [
    'Orca sightings & vessel interactions — Portuguese Hydrographic Institute (ANavNet)',
    'Observations d’orques et interactions avec des navires — Institut hydrographique portugais (ANavNet)',
  ],
  hint: [
    'Portuguese waters only: off Galicia, in the Strait or in Biscay, no mark does not mean no orcas.',
    'Eaux portugaises seulement : en Galice, dans le Détroit ou en Gascogne, pas de marque ne veut pas dire pas d’orques.',
  ],
});

export const sargassumLayer = defineTexts({
  layer: ['Sargassum', 'Sargasses'],
  tooltip: [
    'Sargassum seaweed zones — NOAA satellite + CNRS seasonal forecast',
    'Zones de sargasses — satellite NOAA et prévision saisonnière du CNRS',
  ],
});
