import { defineTexts } from '../i18n/texts';

export const map = defineTexts({
  chart: [
    'Chart: arrow keys move it, Enter clicks its centre',
    'Carte : les flèches la déplacent, Entrée clique au centre',
  ],
  zoomIn: ['Zoom in', 'Agrandir'],
  zoomOut: ['Zoom out', 'Réduire'],
  zoomInFor: ['Zoom in to see all: {{names}}', 'Zoomez pour tout voir : {{names}}'],
});
