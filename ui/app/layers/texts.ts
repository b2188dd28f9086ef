/*
 * Defines the English and French words for overlays, legend and panels.
 */
import { defineTexts } from '../../core/i18n/texts';

export const nav = defineTexts({
  overlays: ['Overlays', 'Calques'],
  legend: ['Legend', 'Légende'],
  panels: ['Panels', 'Panneaux'],
});
