/*
 * Holds the bilingual texts about GDAL, English first and French second. GdalNotice takes its
 * title and link text from the first group and picks its explanation from the second by the host's
 * system.
 */
import { defineTexts } from '../../core/i18n/texts';

export const gdal = defineTexts({
  missing: ['GDAL is missing', 'GDAL est absent'],
  installer: ['Open the OSGeo4W page', 'Ouvrir la page d’OSGeo4W'],
  withoutData: [
    'GDAL is installed, but can’t find its own data files, so it can’t read chart cells. Install it again, or set the variable GDAL_DATA to the folder that holds s57objectclasses.csv, and restart Brivanta. Your charts stay as they are.',
    'GDAL est installé, mais ne trouve pas ses propres données et ne peut lire aucune cellule. Réinstallez-le, ou indiquez dans la variable GDAL_DATA le dossier de s57objectclasses.csv, puis relancez Brivanta. Vos cartes restent telles quelles.',
  ],
});

/**
 * The keys have to match the values of SYSTEM, which GdalNotice uses as the index. The wording
 * also depends on GDAL_COMMANDS there: the Linux and macOS texts say "type this" and need a
 * command below them, whereas Windows has none and its text leads to the installer's link.
 */
export const gdalHelp = defineTexts({
  linux: [
    'The program that reads cells isn’t installed. On Debian and Ubuntu, type this, then come back here:',
    'Le programme qui lit les cellules n’est pas installé. Sous Debian et Ubuntu, tapez ceci, puis revenez ici :',
  ],
  macos: [
    'The program that reads cells isn’t installed. With Homebrew, type this in the Terminal, then come back here. If this notice stays, start Brivanta again.',
    'Le programme qui lit les cellules n’est pas installé. Avec Homebrew, tapez ceci dans le Terminal, puis revenez ici. Si cet avis reste, relancez Brivanta.',
  ],
  windows: [
    'The program that reads cells isn’t installed. The OSGeo4W installer brings it: choose GDAL there, then come back here. If this notice stays, start Brivanta again.',
    'Le programme qui lit les cellules n’est pas installé. L’installateur OSGeo4W l’apporte : choisissez-y GDAL, puis revenez ici. Si cet avis reste, relancez Brivanta.',
  ],
});
