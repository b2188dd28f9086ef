/*
 * Holds the English and French texts for ships that a camera detects and for the camera's picture
 * over the chart. In each pair, English comes first.
 */
import { defineTexts } from '../core/i18n/texts';

export const lookout = defineTexts({
  tab: ['Detection', 'Détection'],
  tabDesc: ['Ships that a camera sees ahead, by day', 'Navires vus devant par une caméra, de jour'],
  layer: ['Detection', 'Détection'],
  layerTooltip: [
    'Ships that the camera sees, in their direction from the boat',
    'Navires vus par la caméra, dans leur direction depuis le bateau',
  ],
});

/**
 * A separate set, because the keys layer and layerTooltip occur in both.
 */
export const cameraPip = defineTexts({
  layer: ['Camera PiP', 'Caméra PiP'],
  head: ['Camera', 'Caméra'],
  layerTooltip: [
    'The camera’s picture over the chart. The sidebar closes, so that the chart has room',
    'L’image de la caméra sur la carte. Le panneau latéral se ferme pour laisser la place à la carte',
  ],
});
