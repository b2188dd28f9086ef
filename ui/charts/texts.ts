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
    one: ['One file is no chart that can be read:', 'Un fichier n’est pas une carte lisible :'],
    other: [
      '{{count}} files are no charts that can be read:',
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
  mbtilesAway: [
    'Not on the map, because the file can’t be read now: {{names}}. Is its disk connected?',
    'Absent de la carte, car le fichier est illisible pour le moment : {{names}}. Son disque est-il connecté ?',
  ],
  mbtilesServerOff: [
    'Not on the map, because the MBTiles server doesn’t run: {{names}}. See the settings, under Services, Diagnostics.',
    'Absent de la carte, car le serveur MBTiles est arrêté : {{names}}. Voir les réglages, sous Services, Diagnostic.',
  ],
  mbtilesDamaged: [
    'Parts of this chart can’t be read and are missing from the map: {{names}}. Its file is damaged.',
    'Des parties de cette carte sont illisibles et ne s’affichent pas : {{names}}. Son fichier est endommagé.',
  ],
  mbtilesVector: ['Vector chart', 'Carte vectorielle'],
});

export const seamark = defineTexts({
  missing: [
    'Seamarks are missing here: their service can’t be reached',
    'Des balises manquent ici : leur service est injoignable',
  ],
});

export const mbtilesPhase = defineTexts({
  reading: ['Reading file...', 'Lecture du fichier...'],
  extracting: ['Extracting tiles...', 'Extraction des tuiles...'],
  storing: ['Storing in database...', 'Stockage en base...'],
});

export const importFailure = defineTexts({
  gone: [
    '{{name}}: its tiles are gone. Import or download it again.',
    '{{name}} : ses tuiles ont disparu. Importez-la ou téléchargez-la de nouveau.',
  ],
  tooLarge: [
    '"{{name}}" is too large to copy: up to 2 GB can be imported.',
    '« {{name}} » est trop volumineux pour être copié : l’import accepte jusqu’à 2 Go.',
  ],
  tooLargeButLinkable: [
    '"{{name}}" is too large to copy: up to 2 GB can be imported. "Scan folder" links it where it is.',
    '« {{name}} » est trop volumineux pour être copié : l’import accepte jusqu’à 2 Go. « Scanner un dossier » le lie là où il se trouve.',
  ],
  unreadable: [
    'Unable to read "{{name}}". Check that the file is downloaded to this computer (not only on iCloud Drive), that no other application has it open, and that it is not in a protected folder (Desktop, Documents). Try copying it to another folder (such as Downloads) and import it again.',
    "Impossible de lire \"{{name}}\". Vérifiez que le fichier est bien téléchargé localement (pas sur iCloud Drive), qu'il n'est pas ouvert dans une autre application, et qu'il ne se trouve pas dans un dossier protégé (Bureau, Documents). Essayez de le copier dans un autre dossier (ex: Téléchargements) puis réimportez-le.",
  ],
  noChart: [
    '"{{name}}" is no MBTiles chart, or is damaged: {{reason}}.',
    '« {{name}} » n’est pas une carte MBTiles, ou est endommagé : {{reason}}.',
  ],
  noRoom: [
    'This computer has no room left for "{{name}}". Nothing of it was kept.',
    'Cet ordinateur n’a plus de place pour « {{name}} ». Rien n’en a été conservé.',
  ],
  broken: [
    '"{{name}}" could not be imported: {{reason}}.',
    '« {{name}} » n’a pas pu être importé : {{reason}}.',
  ],
});
