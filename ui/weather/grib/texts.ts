import { defineTexts } from '../../core/i18n/texts';

export const gribImport = defineTexts({
  sectionDownload: ['Download', 'Télécharger'],
  sectionImport: ['Import', 'Importer'],
  importFile: ['Import GRIB file', 'Importer fichier GRIB'],
  importHint: [
    'Import .grb/.grib2 weather files (SailDocs, PredictWind, etc.)',
    'Importer des fichiers météo .grb/.grib2 (SailDocs, PredictWind, etc.)',
  ],
  mergeAdd: ['+ Merge a GRIB', '+ Fusionner un GRIB'],
  reading: ['Reading {{filename}}', 'Lecture de {{filename}}'],
  failed: ['Not loaded', 'Non chargé'],
  ofFile: ['{{filename}}: {{reason}}', '{{filename}} : {{reason}}'],
  empty: ['No weather data found in GRIB file', 'Aucune donnée météo dans le fichier GRIB'],
  otherGrid: [
    'This file lies on a projected or rotated grid. Only grids of latitude and longitude can be read.',
    'Ce fichier a une grille projetée ou pivotée. Seules les grilles en latitude et longitude peuvent être lues.',
  ],
  unreadable: ['Failed to parse GRIB file', 'Échec de l’analyse du fichier GRIB'],
  fetchFromUrl: ['Fetch from URL', 'Télécharger depuis URL'],
  fetch: ['Fetch', 'Télécharger'],
  urlHint: [
    'Paste a direct URL to a .grb2 file (NOAA, NCEP, etc.)',
    'Collez une URL directe vers un fichier .grb2 (NOAA, NCEP, etc.)',
  ],
  invalidUrl: ['Invalid URL', 'URL invalide'],
  connecting: ['Connecting…', 'Connexion…'],
  received: ['{{kilobytes}} KB received', '{{kilobytes}} ko reçus'],
  downloadFailed: ['Download failed: {{message}}', 'Échec du téléchargement : {{message}}'],
  watchFolder: ['Watch folder for GRIB files', 'Surveiller un dossier GRIB'],
  watching: ['Watching: {{folder}}', 'Surveillance : {{folder}}'],
  stopWatching: ['Stop', 'Arrêter'],
  imported: ['Imported: {{file}}', 'Importé : {{file}}'],
  watchNotSupported: [
    'Folder watching requires Chrome/Edge',
    'La surveillance de dossier nécessite Chrome/Edge',
  ],
  watchPermission: [
    'Folder access lost — please re-select',
    'Accès au dossier perdu — veuillez re-sélectionner',
  ],
  merged: ['Merged GRIBs', 'GRIB fusionnés'],
  show: ['Show {{filename}} on the chart', 'Afficher {{filename}} sur la carte'],
  remove: ['Remove {{filename}}', 'Retirer {{filename}}'],
  others: ['Earlier GRIB files', 'Fichiers GRIB précédents'],
  othersWarn: [
    'Not on the chart. They still warn where no newer forecast speaks.',
    'Absents de la carte. Ils avertissent encore là où aucune prévision plus récente n’existe.',
  ],
  until: ['until {{time}}', 'jusqu’au {{time}}'],
});

/** Groups of fields that each file contributes to a merged one. */
export const gribFields = defineTexts({
  wind: ['wind', 'vent'],
  temperature: ['air temperature', 'température de l’air'],
  pressure: ['pressure', 'pression'],
  waves: ['waves', 'vagues'],
  windWaves: ['wind waves', 'mer du vent'],
  swell: ['swell', 'houle'],
  secondarySwell: ['swell 2', 'houle 2'],
  currents: ['currents', 'courants'],
  seaLevel: ['sea level', 'niveau de la mer'],
});

export const gribDownload = defineTexts({
  description: [
    'ECMWF HRES (reference deterministic model for marine routing) or GFS — pick a profile below. ECMWF caps at 10 days; GFS extends to 16 days for long-range planning.',
    'ECMWF HRES (le modèle déterministe de référence pour le routage) ou GFS : choisissez un profil ci-dessous. ECMWF va jusqu’à 10 jours, GFS jusqu’à 16 jours pour voir loin.',
  ],
  profile: ['Profile', 'Profil'],
  noRoute: ['Add waypoints to your route first', 'Ajoutez des waypoints à votre route d’abord'],
  auto: ['Auto-fetch GRIB (Open-Meteo)', 'GRIB auto (Open-Meteo)'],
  autoSize: ['{{points}} pts, {{resolution}}° grid', '{{points}} points, grille de {{resolution}}°'],
  fetchingGrid: ['Fetching weather grid…', 'Téléchargement de la grille…'],
  fetchNow: ['Download now', 'Télécharger maintenant'],
  step: ['Step {{step}}/{{total}} (f{{hour}}h)…', 'Étape {{step}}/{{total}} (f{{hour}} h)…'],
  model: ['Model', 'Modèle'],
  resolution: ['Resolution', 'Résolution'],
  steps: ['Forecast steps', 'Échéances'],
  stepsValue: ['{{files}} files ({{hours}}h max)', '{{files}} fichiers ({{hours}} h max)'],
  size: ['Est. size', 'Taille estimée'],
  sizeValue: ['~{{kilobytes}} KB', '~{{kilobytes}} ko'],
  slow: [
    'This server requires a pause between files: about {{minutes}} min in all.',
    'Ce serveur impose une pause entre les fichiers : environ {{minutes}} min au total.',
  ],
  missing: {
    one: [
      'The server did not give everything for forecast hour {{hours}}.',
      'Le serveur n’a pas tout donné pour l’échéance {{hours}}.',
    ],
    other: [
      'The server did not give everything for {{count}} forecast hours: {{hours}}.',
      'Le serveur n’a pas tout donné pour {{count}} échéances : {{hours}}.',
    ],
  },
});

export const gribFiles = defineTexts({
  title: ['GRIB Cache', 'Cache GRIB'],
  empty: ['No cached GRIB files', 'Aucun fichier GRIB en cache'],
  loading: ['Loading GRIB data…', 'Chargement des données GRIB…'],
  failed: ['The kept files could not be read', 'Les fichiers conservés sont illisibles'],
  unreadable: [
    '"{{filename}}" can no longer be read. Delete it and fetch the forecast again.',
    '« {{filename}} » est devenu illisible. Supprimez-le et récupérez la prévision à nouveau.',
  ],
  notRead: [
    'Your forecast files can’t be read now. Is the disk full?',
    'Vos fichiers météo sont illisibles pour l’instant. Le disque est-il plein ?',
  ],
  cutShort: [
    'Brivanta closed before "{{filename}}" was kept. Open that forecast again.',
    'Brivanta s’est fermé avant que « {{filename}} » soit conservé. Ouvrez à nouveau cette prévision.',
  ],
  removed: {
    one: ['Forecast file {{filename}} removed', 'Fichier météo {{filename}} retiré'],
    other: ['{{count}} forecast files removed', '{{count}} fichiers météo retirés'],
  },
  tooMany: [
    'Too many forecast files are in use. "{{filename}}" no longer warns.',
    'Trop de fichiers météo sont utilisés. « {{filename}} » n’avertit plus.',
  ],
  summary: {
    one: ['{{count}} file · {{size}}', '{{count}} fichier · {{size}}'],
    other: ['{{count}} files · {{size}}', '{{count}} fichiers · {{size}}'],
  },
  steps: {
    one: ['{{count}} step', '{{count}} échéance'],
    other: ['{{count}} steps', '{{count}} échéances'],
  },
  expired: ['expired', 'expiré'],
  noWind: ['no wind', 'sans vent'],
  load: ['Load {{filename}}', 'Charger {{filename}}'],
  delete: ['Delete {{filename}}', 'Supprimer {{filename}}'],
  clear: ['Clear all', 'Tout effacer'],
});

export const gribMail = defineTexts({
  title: ['SailDocs Request', 'Requête SailDocs'],
  model: ['Model', 'Modèle'],
  resolution: ['Res.', 'Rés.'],
  params: ['Params', 'Param.'],
  copy: ['Copy to clipboard', 'Copier'],
  copied: ['Copied', 'Copié'],
  open: ['Open in email', 'Ouvrir dans l’email'],
  noRoute: [
    'Add waypoints to generate a SailDocs request',
    'Ajoutez des waypoints pour générer une requête SailDocs',
  ],
  how: [
    'Send this text to {{address}}. The GRIB file comes back by e-mail: import it above.',
    'Envoyez ce texte à {{address}}. Le fichier GRIB revient par e-mail : importez-le ci-dessus.',
  ],
});

export const gribBudget = defineTexts({
  title: ['Data Budget', 'Budget données'],
  connection: ['My connection at sea', 'Ma connexion en mer'],
  hint: [
    'Select your onboard connection to estimate download time and suggest the best GRIB profile',
    'Choisissez votre connexion à bord pour estimer la durée et trouver le meilleur profil GRIB',
  ],
  profile: ['Profile', 'Profil'],
  gridPoints: ['Grid points', 'Points de grille'],
  parameters: ['Parameters', 'Paramètres'],
  steps: ['Forecast steps', 'Pas de prévision'],
  resolution: ['Resolution', 'Résolution'],
  size: ['Estimated size', 'Taille estimée'],
  time: ['Download time', 'Temps de téléchargement'],
  cost: ['Est. cost', 'Coût estimé'],
});
