import { defineTexts } from '../core/i18n/texts';

export const missingCharts = defineTexts({
  mbtilesAway: [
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

export const seamark = defineTexts({
  layer: ['SeaMarks', 'Balises'],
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
