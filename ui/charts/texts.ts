/*
 * Holds the English and French texts for the seamarks and for importing MBTiles charts, English
 * first in each pair. The import has one group for its progress and one for the ways it can fail.
 */
import { defineTexts } from '../core/i18n/texts';

export const seamark = defineTexts({
  layer: ['SeaMarks', 'Balises'],
  missing: [
    'Seamarks are missing here: their service can’t be reached',
    'Des balises manquent ici : leur service est injoignable',
  ],
});

/**
 * One text for each step of an import: reading, extracting, storing.
 */
export const mbtilesPhase = defineTexts({
  reading: ['Reading file...', 'Lecture du fichier...'],
  extracting: ['Extracting tiles...', 'Extraction des tuiles...'],
  storing: ['Storing in database...', 'Stockage en base...'],
});

/**
 * Messages with `{{name}}` and, in `noChart` and `broken`, also `{{reason}}` as placeholders. Both
 * languages of a message must use the same ones, or one of them would lose the detail. `tooLarge`
 * and `tooLargeButLinkable` state the same limit of 2 GB, but the second also offers "Scan
 * folder", which links the file instead of copying it. `gone` concerns a chart whose tiles have
 * disappeared, not a file being read.
 */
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
    'Impossible de lire « {{name}} ». Vérifiez que le fichier est bien téléchargé localement (pas sur iCloud Drive), qu’il n’est pas ouvert dans une autre application, et qu’il ne se trouve pas dans un dossier protégé (Bureau, Documents). Essayez de le copier dans un autre dossier (ex. : Téléchargements) puis réimportez-le.',
  ],
  noChart: [
    '"{{name}}" isn’t an MBTiles chart, or is damaged: {{reason}}.',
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
