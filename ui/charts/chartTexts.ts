import { defineTexts } from '../core/i18n/texts';

export const config = defineTexts({
  sectionMBTiles: ['Offline Charts (MBTiles)', 'Cartes hors-ligne (MBTiles)'],
  mbtilesHelp: [
    'Import .mbtiles files for offline marine charts. Sources: OpenCPN, QGIS, OpenSeaMap, NOAA ENC.',
    'Importer des fichiers .mbtiles pour des cartes marines hors-ligne. Sources : OpenCPN, QGIS, OpenSeaMap, NOAA ENC.',
  ],
  mbtilesSearchPlaceholder: ['Search charts...', 'Rechercher une carte...'],
  mbtilesClearSearch: ['Clear the search', 'Effacer la recherche'],
  mbtilesFilterTooltip: ['Filter charts', 'Filtrer les cartes'],
  mbtilesFilterAll: ['All', 'Toutes'],
  mbtilesFilterActive: ['Active', 'Actives'],
  mbtilesFilterInactive: ['Inactive', 'Inactives'],
  mbtilesSortTooltip: ['Sort by', 'Trier par'],
  mbtilesSortLayer: ['Layer order', 'Ordre calques'],
  mbtilesSortDate: ['Date', 'Date'],
  mbtilesSortName: ['Name', 'Nom'],
  mbtilesSortSize: ['Size', 'Taille'],
  mbtilesChartCount: { one: ['chart', 'carte'], other: ['charts', 'cartes'] },
  mbtilesActiveCount: { one: ['active', 'active'], other: ['active', 'actives'] },
  mbtilesDeleteAll: ['Delete all', 'Tout supprimer'],
  mbtilesImport: ['Import .mbtiles file', 'Importer un fichier .mbtiles'],
  mbtilesImporting: ['Importing...', 'Import en cours...'],
  mbtilesScanFolder: ['Scan folder', 'Scanner un dossier'],
  mbtilesScanning: ['Scanning...', 'Scan en cours...'],
  mbtilesScanFolderTooltip: [
    'Pick a folder and mount all .mbtiles in place (no copy, no duplication).',
    'Choisir un dossier et monter tous les .mbtiles en place (sans copie ni duplication).',
  ],
  mbtilesScanDone: [
    '{{added}} chart(s) added, {{skipped}} skipped (already present).',
    '{{added}} carte(s) ajoutée(s), {{skipped}} ignorée(s) (déjà présentes).',
  ],
  mbtilesScanRefused: {
    one: ['One file isn’t a readable chart:', 'Un fichier n’est pas une carte lisible :'],
    other: [
      '{{count}} files aren’t readable charts:',
      '{{count}} fichiers ne sont pas des cartes lisibles :',
    ],
  },
  mbtilesFileProgress: ['File {{current}} / {{total}}', 'Fichier {{current}} / {{total}}'],
  mbtilesEmpty: ['No offline charts imported yet.', 'Aucune carte hors-ligne importée.'],
  mbtilesNoResults: ['No charts match your search.', 'Aucune carte ne correspond à votre recherche.'],
  mbtilesMounted: ['Linked chart (file on disk, not copied)', 'Carte liée (fichier sur disque, non copiée)'],
  mbtilesHide: ['Hide on map', 'Masquer sur la carte'],
  mbtilesShow: ['Show on map', 'Afficher sur la carte'],
  mbtilesChoose: ['click one to show it on the map', 'cliquez pour en afficher une'],
  mbtilesDelete: ['Delete chart', 'Supprimer la carte'],
  mbtilesDeleted: {
    one: ['Chart {{name}} deleted', 'Carte {{name}} supprimée'],
    other: ['{{count}} charts deleted', '{{count}} cartes supprimées'],
  },
  mbtilesMoveUp: ['Move up (overlay order)', 'Monter (ordre d’affichage)'],
  mbtilesMoveDown: ['Move down (overlay order)', 'Descendre (ordre d’affichage)'],
  cells: ['Chart cells (ENC)', 'Cellules de cartes (ENC)'],
  cellsHint: [
    'Image charts zoomed beyond their scale are drawn below these',
    'Les cartes en images agrandies au-delà de leur échelle passent dessous',
  ],
  mbtilesOpacity: ['Opacity', 'Opacité'],
  mbtilesListing: ['Opening the chart library...', 'Ouverture de la bibliothèque de cartes...'],
  mbtilesListingFailed: [
    'The chart library could not be opened',
    'La bibliothèque de cartes n’a pas pu être ouverte',
  ],
  mbtilesUnavailable: ['Unavailable', 'Indisponible'],
  mbtilesUnavailableHint: [
    'The file can’t be read now. It comes back once its disk is connected. The MBTiles server must run: see Services, Diagnostics.',
    'Le fichier est illisible pour le moment. La carte revient dès que son disque est connecté. Le serveur MBTiles doit être en marche : voir Services, Diagnostic.',
  ],
  mbtilesUnreadHint: [
    'The copy can’t be read now. It comes back once the disk can be written again.',
    'La copie est illisible pour le moment. Elle revient dès que le disque accepte de nouveau l’écriture.',
  ],
  mbtilesLostHint: [
    'The copy is gone, most likely because the disk was full. Import the file again.',
    'La copie a disparu, sans doute faute de place sur le disque. Importez de nouveau le fichier.',
  ],
  mbtilesVector: ['Vector chart', 'Carte vectorielle'],
});

export const missingCharts = defineTexts({
  none: [
    'no chart on board yet. Import one under Settings, Charts.',
    'aucune carte à bord pour l’instant. Importez-en une sous Réglages, Cartes.',
  ],
  mbtilesNotMounted: [
    'Not on the map, because the file can’t be read now: {{names}}. Is its disk connected?',
    'Absent de la carte, car le fichier est illisible pour le moment : {{names}}. Son disque est-il connecté ?',
  ],
  mbtilesServerOff: [
    'Not on the map, because the MBTiles server doesn’t run: {{names}}. See the settings, under Services, Diagnostics.',
    'Absent de la carte, car le serveur MBTiles est arrêté : {{names}}. Voir les réglages, sous Services, Diagnostic.',
  ],
  mbtilesUnread: [
    'Not on the map, because the copy can’t be read now: {{names}}. Is the disk full or failing?',
    'Absent de la carte, car la copie est illisible pour le moment : {{names}}. Le disque est-il plein ou défaillant ?',
  ],
  mbtilesLost: [
    'The copies of these charts are gone, most likely because the disk was full: {{names}}. Import their files again, or delete them from the library.',
    'Les copies de ces cartes ont disparu, sans doute faute de place sur le disque : {{names}}. Importez de nouveau leurs fichiers, ou supprimez-les de la bibliothèque.',
  ],
  mbtilesDamaged: [
    'Parts of this chart can’t be read and are missing from the map: {{names}}. Its file is damaged.',
    'Des parties de cette carte sont illisibles et ne s’affichent pas : {{names}}. Son fichier est endommagé.',
  ],
});
