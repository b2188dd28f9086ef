/*
 * Holds the wording of the settings in English and French. The list of settings tabs takes its
 * labels from here as untranslated pairs when it is loaded, so the language is chosen only where a
 * label is displayed.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * In each pair English comes first, then French. A placeholder such as `{{names}}` must be spelled
 * the same in both, or one language would show it unfilled.
 */
export const config = defineTexts({
  title: ['Settings', 'Réglages'],
  textSize: ['Text size', 'Taille des textes'],
  language: ['Language', 'Langue'],
  tabGeneral: ['General', 'Général'],
  tabServices: ['Services', 'Services'],
  tabCharts: ['Charts', 'Cartes'],
  tabOffline: ['Offline', 'Hors-ligne'],
  servicesSubAi: ['AI', 'IA'],
  servicesSubBoat: ['Boat', 'Bateau'],
  servicesSubApis: ['APIs', 'APIs'],
  servicesSubDiagnostics: ['Diagnostics', 'Diagnostic'],
  nightMode: ['Night Mode', 'Mode Nuit'],
  nightModeOn: ['Active', 'Actif'],
  nightModeOff: ['Off', 'Désactivé'],
  nightBrightness: ['Brightness', 'Intensité'],
  save: ['Save', 'Enregistrer'],
  saved: ['Saved!', 'Enregistré !'],
  unsaved: ['Changes take effect when you save.', 'Les changements prennent effet une fois enregistrés.'],
  notSaved: ['Not saved, please correct: {{names}}', 'Non enregistré, à corriger : {{names}}'],
  reset: ['Reset to default', 'Réinitialiser'],
  showKey: ['Show or hide the key', 'Afficher ou masquer la clé'],
  defaults: ['Defaults', 'Par défaut'],
  notAnAddress: [
    'An address begins with http:// or https://',
    'Une adresse commence par http:// ou https://',
  ],
  allDataLocal: [
    'All data stored locally in your browser',
    'Toutes les données sont stockées localement dans votre navigateur',
  ],
});
