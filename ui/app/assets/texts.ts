/*
 * Holds the English and French wording, in that order, for the offline download's progress and
 * failure.
 */
import { defineTexts } from '../../core/i18n/texts';

export const assetSync = defineTexts({
  title: ['Offline sync', 'Synchronisation hors ligne'],
  errorTitle: ['Sync failed', 'Échec de la synchronisation'],
  errorRetry: [
    'The app will retry automatically on next launch.',
    'L’app retentera automatiquement au prochain lancement.',
  ],
});
