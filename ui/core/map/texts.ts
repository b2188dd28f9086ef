import { defineTexts } from '../i18n/texts';

export const map = defineTexts({
  zoomIn: ['Zoom in', 'Agrandir'],
  zoomOut: ['Zoom out', 'Réduire'],
  zoomInFor: ['Zoom in to see all: {{names}}', 'Zoomez pour tout voir : {{names}}'],
});
