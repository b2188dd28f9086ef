/*
 * Declares the one settings field of the charts, for the key to SHOM's map service, with its place
 * in the settings and its texts in English and French.
 */
import type { SettingsField } from '../core/feature';
import type { Text } from '../core/i18n/texts';

/**
 * Serves as the heading of the field's section.
 */
const shom: Text = ['SHOM Marine Charts (France)', 'Cartes marines SHOM (France)'];

/** The settings field for the API key of the French hydrographic office's charts. */
export const settings: readonly SettingsField[] = [
  {
    key: 'brivanta-shom-api-key',
    tab: 'charts',
    section: shom,
    order: 1,
    label: ['SHOM (data.shom.fr) API Key', 'Clé API SHOM (data.shom.fr)'],
    placeholder: ['Your SHOM GeoServices API key', 'Votre clé API GeoServices SHOM'],
    help: [
      'Official French hydrographic charts (WMS). Get key at data.shom.fr. Then choose the map style SHOM in the top bar.',
      'Cartes hydrographiques officielles françaises (WMS). Obtenir une clé sur data.shom.fr. Choisissez ensuite le style de carte SHOM dans la barre du haut.',
    ],
  },
];
