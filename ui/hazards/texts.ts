import { defineTexts } from '../core/i18n/texts';

export const cycloneLayer = defineTexts({
  layer: ['Cyclones', 'Cyclones'],
  tooltip: [
    'Active tropical cyclones — NHC/JTWC forecast cones, tracks & intensity',
    'Cyclones tropicaux actifs — cônes de prévision, trajectoires et intensité (NHC/JTWC)',
  ],
});
