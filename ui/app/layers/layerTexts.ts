/*
 * Holds the English and French wording for the list of layers and its presets.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * Each entry is a pair, English first. Placeholders such as `{{name}}` and `{{count}}` must have
 * the same names in both languages and in the values that the caller passes. Keep the pairs as
 * plain string literals: the test of the manual finds labels by searching the source for this
 * form, and a text built at run time would escape it.
 */
export const layerList = defineTexts({
  on: ['on', 'actif'],
  off: ['off', 'inactif'],
  find: ['Find a layer', 'Chercher'],
  noneFound: ['No layer is called "{{name}}".', 'Aucun calque ne s’appelle « {{name}} ».'],
  save: ['Save', 'Enregistrer'],
  presetSaveTooltip: [
    'Save current overlay combo as a named preset',
    'Enregistrer les calques actifs sous un nom',
  ],
  presetSaveTitle: ['Save preset', 'Enregistrer un préréglage'],
  presetPrompt: ['Preset name (e.g. Transat, Coastal)', 'Nom du préréglage (ex. Transat, Côtier)'],
  presets: ['Presets', 'Préréglages'],
  presetActive: ['active', 'actifs'],
  presetDelete: ['Delete this preset', 'Supprimer ce préréglage'],
  presetDeleteConfirm: ['Delete this preset?', 'Supprimer ce préréglage ?'],
  presetDeleteBody: [
    '"{{name}}" switches {{count}} layers on. Your layers on the chart stay as they are.',
    '« {{name}} » active {{count}} calques. Les calques affichés sur la carte restent tels quels.',
  ],
  presetDeleted: ['Preset {{name}} deleted', 'Préréglage {{name}} supprimé'],
  presetDeleteAction: ['Delete preset', 'Supprimer'],
  presetKeep: ['Keep it', 'Le garder'],
  presetEmpty: [
    'No preset yet — click + to save the current combo',
    'Aucun préréglage — cliquez sur + pour enregistrer les calques actifs',
  ],
});
