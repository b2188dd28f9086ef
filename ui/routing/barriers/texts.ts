import { defineTexts } from '../../core/i18n/texts';

/** Texts of the forbidden zones: panel, chart and undo message. */
export const barriers = defineTexts({
  title: ['Forbidden zones', 'Zones interdites'],
  new: ['New zone', 'Nouvelle zone'],
  finish: ['Finish', 'Terminer'],
  cancel: ['Cancel', 'Annuler'],
  drawHint: [
    'Click the corners on the chart, double-click the last one. Corners: {{count}}',
    'Cliquez les sommets sur la carte, double-cliquez le dernier. Sommets : {{count}}',
  ],
  toggle: ['Routes keep out of zone {{number}}', 'Les routes évitent la zone {{number}}'],
  delete: ['Delete zone {{number}}', 'Supprimer la zone {{number}}'],
  deleted: ['Forbidden zone {{number}} deleted', 'Zone interdite {{number}} supprimée'],
  zone: ['Zone {{number}}', 'Zone {{number}}'],
  none: [
    'No zone yet. Routes will keep out of what you draw.',
    'Pas encore de zone. Les routes éviteront ce que vous dessinez.',
  ],
});
