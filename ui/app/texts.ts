/*
 * Holds the shell's wording in English and French, grouped by where it appears: tabs, bars, base
 * maps, chart tools, failures and the menu. Components import a group and pass one entry to the
 * function from `useText`, which picks the language at rendering.
 */
import { defineTexts } from '../core/i18n/texts';

/**
 * An entry ending in `Desc` is the longer description that goes with the label of the same name.
 */
export const tabs = defineTexts({
  config: ['Conf', 'Conf'],
  configDesc: ['Settings of the boat and its services', 'Réglages du bateau et des services'],
});

/**
 * `manual` serves three places: the label of the manual's button, the title of its dialog and the
 * title of the frame inside.
 */
export const nav = defineTexts({
  month: ['Month', 'Mois'],
  currentMonth: ['Current month', 'Mois en cours'],
  baseMap: ['Base map', 'Fond de carte'],
  shomNoKey: ['Add SHOM API key in Config to enable', 'Ajouter la clé API SHOM dans Config pour activer'],
  search: ['Search (Ctrl+K)', 'Rechercher (Ctrl+K)'],
  darkMode: ['Dark mode', 'Mode sombre'],
  lightMode: ['Light mode', 'Mode clair'],
  nightOn: ['Night mode (red)', 'Mode nuit (rouge)'],
  nightOff: ['Exit night mode', 'Quitter le mode nuit'],
  sidebar: ['Sidebar', 'Panneau latéral'],
  hideSidebar: ['Hide sidebar', 'Masquer le panneau'],
  enlargeSidebar: ['Enlarge sidebar', 'Agrandir le panneau'],
  shrinkSidebar: ['Shrink sidebar', 'Réduire le panneau'],
  showSidebar: ['Show sidebar', 'Afficher le panneau'],
  language: ['Language', 'Langue'],
  manual: ['User manual', 'Mode d’emploi'],
});

/**
 * `dark` and `osm` are also the style ids that `initialState` falls back to when none is stored,
 * so these keys aren't free to change alone.
 */
export const mapStyles = defineTexts({
  dark: ['Dark', 'Sombre'],
  ocean: ['Ocean', 'Océan'],
  osm: ['OSM', 'OSM'],
  shom: ['SHOM', 'SHOM'],
});

/**
 * For the two tools, the short entry labels the button and the one ending in `Hint` is its
 * tooltip. The help exists twice because the gestures differ: a right-click with a mouse is a long
 * press with a finger.
 */
export const map = defineTexts({
  help: [
    'Right-click to add waypoint · Drag to move · Click waypoint to remove',
    'Clic droit pour ajouter un waypoint · Glisser pour déplacer · Cliquer sur un waypoint pour le supprimer',
  ],
  helpForFingers: [
    'Hold a finger on the chart to add a waypoint · Drag to move · Tap to read or remove',
    'Appui long sur la carte pour ajouter un waypoint · Glisser pour déplacer · Toucher pour lire ou supprimer',
  ],
  goTo: ['Go to', 'Aller à'],
  goToHint: ['Go to coordinates', 'Aller aux coordonnées'],
  measure: ['Measure', 'Mesurer'],
  layerFailed: ['A layer of the chart failed: {{reason}}', 'Un calque de la carte a échoué : {{reason}}'],
  measureHint: ['Measure distances', 'Mesurer des distances'],
});

/**
 * `startWithNothingOpen` promises that nothing is deleted, so whatever it is shown for has to keep
 * the user's data.
 */
export const failure = defineTexts({
  title: ['Unexpected error', 'Erreur inattendue'],
  restart: ['Reload', 'Recharger'],
  keepsFailing: [
    'Brivanta failed to start several times. Something that it reopens at each start may be the cause.',
    'Brivanta n’a pas réussi à démarrer plusieurs fois de suite. La cause est peut-être un élément rouvert à chaque démarrage.',
  ],
  startWithNothingOpen: [
    'Start with no layer, file or route open. Nothing is deleted.',
    'Démarrer sans calque, fichier ni route ouverts. Rien n’est supprimé.',
  ],
});

/**
 * `{{message}}` has to stay in both languages, since it carries the reason of the failure.
 */
export const menu = defineTexts({
  failed: ['The menu command failed: {{message}}', 'La commande du menu a échoué : {{message}}'],
});
