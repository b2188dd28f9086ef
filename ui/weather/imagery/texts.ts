/*
 * Holds the name and the tooltip of the satellite layer in English and French.
 */
import { defineTexts } from '../../core/i18n/texts';

export const imagery = defineTexts({
  layer: ['Satellite', 'Satellite'],
  layerTooltip: [
    'Satellite infrared imagery & precipitation radar (RainViewer)',
    'Imagerie satellite infrarouge et radar de précipitations (RainViewer)',
  ],
});
