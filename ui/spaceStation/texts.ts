/*
 * Labels and messages of the station's layer, each in English and then in French. `IssLayer` fills
 * the placeholders with rounded figures, and reports `lost` when the position is stale.
 */
import { defineTexts } from '../core/i18n/texts';

export const spaceStation = defineTexts({
  layer: ['ISS Tracker', 'Tracker ISS'],
  tooltip: [
    'Live International Space Station position (updated every 10s)',
    'Position en direct de la Station spatiale internationale (toutes les 10 s)',
  ],
  altitude: ['Alt: {{km}} km', 'Alt. : {{km}} km'],
  speed: ['Speed: {{kmh}} km/h', 'Vitesse : {{kmh}} km/h'],
  lost: [
    'No position for a minute: by now it is far from the last one.',
    'Aucune position depuis une minute : elle est déjà loin de la dernière.',
  ],
});
