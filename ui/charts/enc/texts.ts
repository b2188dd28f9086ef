/*
 * Holds the wording of the chart layer and of its conversion panel as two tables, each built by
 * `defineTexts`. An entry is a pair of English first and French second, so both halves have to be
 * changed together. Callers pass an entry and its values to a function for the current language,
 * as in `textsIn(contentLanguage())(encTab.deleted, { name })`. Names in double braces are the
 * keys of those values: with `name` set to "Brest", that entry gives "Chart Brest deleted". A
 * placeholder that is renamed here must be renamed in both languages and at each call that fills
 * it.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * Wording for the drawn charts and their settings. `drawing` and `nothingHere` are separate so
 * that a place whose chart isn't finished isn't reported as one without information. In the same
 * way `noCharts` is for an empty list of conversions, and `allHidden` for charts that exist but
 * are switched off; each names a different remedy. The keys for depths, soundings and contour
 * labels match the fields of `EncDisplaySettings`, and `auto`, `day`, `dusk` and `night` match the
 * values of its `paletteOverride`. The depth labels name no unit, although the settings are in
 * metres.
 */
export const enc = defineTexts({
  drawing: ['The chart is still being drawn here.', 'La carte est encore en cours d’affichage ici.'],
  nothingHere: ['The chart has no information about this place.', 'La carte ne dit rien de cet endroit.'],
  settings: ['ENC Settings', 'Réglages ENC'],
  safetyDepth: ['Safety contour depth', 'Profondeur de sécurité'],
  safetyDepthHelp: [
    'What your boat needs to stay afloat, with a margin. Shallower water, soundings and wrecks stand out.',
    'Ce qu’il faut d’eau à votre bateau, marge comprise. Les zones, sondes et épaves moins profondes ressortent.',
  ],
  shallowDepth: ['Shallow contour', 'Contour peu profond'],
  deepDepth: ['Deep contour', 'Contour profond'],
  showSoundings: ['Show soundings', 'Afficher les sondes'],
  showContourLabels: ['Contour labels', 'Étiquettes isobathes'],
  palette: ['Color scheme', 'Palette de couleurs'],
  auto: ['Auto', 'Auto'],
  day: ['Day', 'Jour'],
  dusk: ['Dusk', 'Crépuscule'],
  night: ['Night', 'Nuit'],
  noCharts: [
    'No chart cells converted yet: see the settings, under Charts.',
    'Aucune cellule convertie pour l’instant : voir les réglages, sous Cartes.',
  ],
  allHidden: [
    'All converted charts are hidden: show them in the settings, under Charts.',
    'Toutes les cartes converties sont masquées : affichez-les dans les réglages, sous Cartes.',
  ],
  desktopOnly: ['These charts need the desktop program.', 'Ces cartes nécessitent le programme de bureau.'],
});

/**
 * Wording for converting, replacing and deleting charts. Entries with `one` and `other` depend on
 * a `count`: 3 older cells give "Replace 3 cells by older copies?". The `one` forms spell the
 * number out or write a fixed 1 instead of `{{count}}`, so they read correctly for a single cell
 * only. `{{cells}}` takes a list that the caller has already joined, such as "A, B", and
 * `{{name}}` stands for a chart. Several messages also say what becomes of the earlier chart, so
 * their wording has to change if that behaviour does.
 */
export const encTab = defineTexts({
  title: ['Vector ENC Charts (S-57/S-52)', 'Cartes ENC vectorielles (S-57/S-52)'],
  help: [
    'Official electronic charts, published free of charge as cells. They are converted on this computer and shown by the layer "ENC Charts".',
    'Cartes électroniques officielles, distribuées gratuitement en cellules. Elles sont converties sur cet ordinateur et s’affichent avec le calque « Cartes ENC ».',
  ],
  desktopTitle: ['Desktop app required', 'Application bureau requise'],
  desktopHelp: [
    'Only the desktop program can convert cells, with GDAL.',
    'Seul le programme de bureau peut convertir des cellules, avec GDAL.',
  ],
  desktopNext: [
    'Then import the resulting .mbtiles via the Library tab.',
    'Importez ensuite le .mbtiles résultant via l’onglet Bibliothèque.',
  ],
  ownCells: ['Cells of your own', 'Vos propres cellules'],
  ownCellsHelp: [
    'Archives (.zip) and cells (.000) from any hydrographic office',
    'Archives (.zip) et cellules (.000) de tout service hydrographique',
  ],
  chooseFiles: ['Add cells', 'Ajouter des cellules'],
  converted: ['Converted Charts', 'Cartes converties'],
  /** Dates of the oldest and the newest cell. */
  dated: ['of {{from}} to {{to}}', 'du {{from}} au {{to}}'],
  allOfOneDate: ['of {{from}}', 'du {{from}}'],
  /** Doesn't say "out of date", because the latest edition can be that old. */
  unchanged: {
    one: [
      '1 cell unchanged for two years: look for a newer edition',
      '1 cellule inchangée depuis deux ans : cherchez une édition plus récente',
    ],
    other: [
      '{{count}} cells unchanged for two years: look for newer editions',
      '{{count}} cellules inchangées depuis deux ans : cherchez des éditions plus récentes',
    ],
  },
  olderTitle: {
    one: ['Replace a cell by an older copy?', 'Remplacer une cellule par une copie plus ancienne ?'],
    other: [
      'Replace {{count}} cells by older copies?',
      'Remplacer {{count}} cellules par des copies plus anciennes ?',
    ],
  },
  olderBody: [
    'The chart {{name}} has newer editions of: {{cells}}.',
    'La carte {{name}} contient des éditions plus récentes de : {{cells}}.',
  ],
  takeOlder: ['Take the older copies', 'Prendre les anciennes'],
  keepNewer: ['Keep the newer ones', 'Garder les récentes'],
  olderCellsTaken: {
    one: ['{{name}} has an older copy of a cell', '{{name}} contient une copie plus ancienne d’une cellule'],
    other: [
      '{{name}} has older copies of {{count}} cells',
      '{{name}} contient des copies plus anciennes de {{count}} cellules',
    ],
  },
  lacksRules: [
    'Converted by an earlier version: firing areas and some other areas with rules are missing. Add its cells again to have them.',
    'Convertie par une version antérieure : il manque les zones de tir et d’autres zones réglementées. Ajoutez de nouveau ses cellules pour les avoir.',
  ],
  unread: {
    one: [
      'One cell is left out, because one of its files is missing or unreadable: {{cells}}',
      'Une cellule est écartée, car un de ses fichiers manque ou est illisible : {{cells}}',
    ],
    other: [
      '{{count}} cells are left out, because some of their files are missing or unreadable: {{cells}}',
      '{{count}} cellules sont écartées, car des fichiers manquent ou sont illisibles : {{cells}}',
    ],
  },
  show: ['Show {{name}} on the map', 'Afficher {{name}} sur la carte'],
  hide: ['Hide {{name}} on the map', 'Masquer {{name}} sur la carte'],
  goTo: ['Go to {{name}}', 'Aller à {{name}}'],
  delete: ['Delete', 'Supprimer'],
  cellsDamaged: [
    'These cells are damaged in the new files, so the earlier chart stays: {{cells}}',
    'Ces cellules sont endommagées dans les nouveaux fichiers, l’ancienne carte reste donc : {{cells}}',
  ],
  fileInUse: [
    'Another program has the chart’s file open, so the earlier chart stays. Close that program, and add the cells again.',
    'Un autre programme a ouvert le fichier de la carte : l’ancienne carte reste. Fermez ce programme, puis ajoutez les cellules de nouveau.',
  ],
  noCells: ['These files contain no cells (.000).', 'Ces fichiers ne contiennent aucune cellule (.000).'],
  publisherFails: [
    'The publisher’s server reports an error: {{cells}}',
    'Le serveur de l’éditeur signale une erreur : {{cells}}',
  ],
  notDeleted: [
    'Chart {{name}} could not be deleted. Another program may have its file open.',
    'La carte {{name}} n’a pas pu être supprimée. Un autre programme a peut-être ouvert son fichier.',
  ],
  deleted: ['Chart {{name}} deleted', 'Carte {{name}} supprimée'],
  search: ['Search ENC charts...', 'Rechercher une carte ENC...'],
  available: ['Available ENC Packs', 'Packs ENC disponibles'],
  none: ['No ENC charts found.', 'Aucune carte ENC trouvée.'],
  isConverted: ['Converted', 'Converti'],
  cancel: ['Cancel', 'Annuler'],
  start: ['Download & Convert', 'Télécharger & Convertir'],
  downloading: ['Downloading', 'Téléchargement'],
  extracting: ['Extracting', 'Extraction'],
  converting: ['Converting', 'Conversion'],
  failed: ['{{name}} could not be converted', '{{name}} n’a pas pu être converti'],
});
