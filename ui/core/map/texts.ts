import { defineTexts } from '../i18n/texts';

export const map = defineTexts({
  chart: [
    'Chart: arrow keys move it, Enter presses its middle',
    'Carte : les flèches la déplacent, Entrée appuie en son milieu',
  ],
  zoomIn: ['Zoom in', 'Agrandir'],
  zoomOut: ['Zoom out', 'Réduire'],
  zoomInFor: ['Zoom in to see all: {{names}}', 'Zoomez pour tout voir : {{names}}'],
});
