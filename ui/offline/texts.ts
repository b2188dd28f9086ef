import { defineTexts } from '../core/i18n/texts';

export const routeTiles = defineTexts({
  title: ['Map tiles along the route', 'Tuiles de carte le long de la route'],
  help: [
    'Pre-cache map tiles along your active route for offline use.',
    'Pré-charger les tuiles de carte le long de votre route active pour usage hors-ligne.',
  ],
  noRoute: [
    'Create a route first to download tiles along it.',
    'Créer une route pour télécharger les tuiles.',
  ],
  seamarkTiles: ['OpenSeaMap sea marks (worldwide)', 'Balises OpenSeaMap (mondial)'],
  osmTiles: ['OpenStreetMap base map', 'Fond de carte OpenStreetMap'],
  cartoTiles: ['CartoDB dark base map', 'Fond de carte CartoDB sombre'],
  terms: [
    'Its terms don’t allow downloading tiles in advance. Tiles that you have viewed stay on board.',
    'Ses conditions n’autorisent pas le téléchargement à l’avance. Ce que vous affichez reste à bord.',
  ],
  key: [
    'Needs an access key, which this installation doesn’t have.',
    'Exige une clé d’accès, absente de cette installation.',
  ],
  host: [
    'Only the desktop program can keep these tiles.',
    'Seul le programme de bureau peut conserver ces tuiles.',
  ],
  held: ['{{held}} / {{total}} tiles cached.', '{{held}} / {{total}} tuiles en cache.'],
  cached: ['cached', 'en cache'],
  download: ['Download', 'Télécharger'],
  sources: ['Where to get MBTiles files', 'Où trouver des fichiers MBTiles'],
  chartLocker: [
    '— satellite + nautical, tropics & cruising areas (MBTiles ready)',
    '— satellite + nautique, tropiques & zones de croisière (MBTiles prêt)',
  ],
  openCpnCharts: [
    '— free charts worldwide, export as MBTiles',
    '— cartes gratuites mondiales, export MBTiles',
  ],
  noaaCharts: ['— US nautical charts (free, by region)', '— cartes nautiques US (gratuites, par région)'],
  communityCharts: [
    '— Community MBTiles (Navionics and others, shared by cruising sailors)',
    '— MBTiles communautaires (Navionics et autres, partagés par la communauté des navigateurs)',
  ],
});

export const offline = defineTexts({
  title: ['Ready for sea', 'Prêt pour la mer'],
  help: [
    'Fetches what your routes need for a passage without a network, and keeps it.',
    'Télécharge et conserve ce dont vos routes ont besoin pour une traversée sans réseau.',
  ],
  opensOffline: ['This page opens without a network', 'Cette page s’ouvre sans réseau'],
  notOfflineYet: [
    'This page doesn’t open without a network yet: stay on it',
    'Cette page ne s’ouvre pas encore sans réseau : restez dessus',
  ],
  notOverHttp: [
    'Over http this page never opens without a network: it needs https',
    'En http, cette page ne s’ouvre jamais sans réseau : il faut https',
  ],
  installFirst: [
    'Install first (Share, Add to Home Screen): the installed program begins empty.',
    'Installez d’abord (Partager, Sur l’écran d’accueil) : le programme installé commence vide.',
  ],
  prepareButton: ['Prepare offline mode', 'Préparer le mode hors-ligne'],
  noRouteError: [
    'Select a route with at least 2 waypoints first',
    'Sélectionnez d’abord une route avec au moins 2 waypoints',
  ],
  coverageReady: ['Ready for offline', 'Prêt pour le hors-ligne'],
  coverageIncomplete: ['Incomplete coverage', 'Couverture incomplète'],
  looking: ['Checking what is on board…', 'Inventaire de ce qui est à bord…'],
  coverageTiles: ['Map tiles', 'Tuiles carte'],
  coverageCharts: ['Charts of your own', 'Vos propres cartes'],
  coverageWeather: ['Weather forecasts', 'Prévisions météo'],
  coverageGrib: ['GRIB data', 'Données GRIB'],
  notCached: ['Not cached', 'Pas en cache'],
  cached: ['Cached', 'En cache'],
  forecastAge: ['{{age}} old, ends {{end}}', 'âge {{age}}, jusqu’au {{end}}'],
  forecastOld: ['Too old ({{age}}): prepare again', 'Trop ancien ({{age}}) : à préparer à nouveau'],
  withoutSea: ['Without waves and swell', 'Sans vagues ni houle'],
  forecastShort: ['Ends {{end}}, before the passage does', 'Jusqu’au {{end}}, avant la fin de la traversée'],
  coverageSea: ['Waves and swell', 'Vagues et houle'],
  ofTheWay: ['{{percent}} % of the way', '{{percent}} % de la route'],
  ofTheWayHidden: [
    '{{percent}} % of the way, or {{hidden}} % if you show your hidden charts',
    '{{percent}} % de la route, ou {{hidden}} % si vous affichez vos cartes masquées',
  ],
  forecastOver: ['Ended {{end}}', 'Terminées le {{end}}'],
  chartsWithoutTiles: [
    'The map tile services don’t allow downloading in advance. At sea you will have:',
    'Les services de tuiles n’autorisent pas le téléchargement à l’avance. En mer, vous aurez :',
  ],
  ownCharts: {
    one: [
      '{{count}} chart of your own along these routes',
      '{{count}} de vos propres cartes le long de ces routes',
    ],
    other: [
      '{{count}} charts of your own along these routes',
      '{{count}} de vos propres cartes le long de ces routes',
    ],
  },
  seenTiles: [
    'what you have looked at on this computer: {{tiles}} tiles',
    'ce que vous avez déjà affiché sur cet ordinateur : {{tiles}} tuiles',
  ],
  catalogue: ['Get charts', 'Obtenir des cartes'],
  builtInCoast: [
    'the built-in coast, without depths and most reefs',
    'la côte intégrée, sans profondeurs et sans la plupart des récifs',
  ],
  phasePassage: ['Forecast for routing', 'Prévision pour le routage'],
  phaseChart: ['Forecast on the chart', 'Prévision sur la carte'],
  phaseWay: ['Forecasts along the way', 'Prévisions le long de la route'],
  phaseStreams: ['Tidal streams along the way', 'Courants de marée le long de la route'],
  phaseCyclones: ['Cyclone advisories', 'Bulletins cycloniques'],
  phaseGrib: ['GRIB file', 'Fichier GRIB'],
  phaseHarbours: ['Harbours along the way', 'Ports le long de la route'],
  phaseDangers: ['Rocks and breakwaters along the way', 'Rochers et brise-lames le long de la route'],
  phaseShelter: ['Terrain round the anchorages', 'Relief autour des mouillages'],
  phaseAmp: ['Marine protected areas', 'Zones marines protégées'],
  phaseTiles: ['Map tiles', 'Tuiles carte'],
  waits: [
    'The service’s limit per minute is reached: this continues automatically.',
    'La limite par minute du service est atteinte : cela reprend tout seul.',
  ],
  missing: ['Still missing', 'Il manque encore'],
  onlyMissing: [
    'The next time only this is fetched.',
    'La prochaine fois, seul ce qui manque sera téléchargé.',
  ],
  noAnswer: ['no answer', 'pas de réponse'],
  tilesMissing: [
    '{{errors}} of {{total}} could not be fetched',
    '{{errors}} sur {{total}} n’ont pas pu être chargées',
  ],
  noRoom: [
    'The disk is too full: this takes up to {{megabytes}} MB, and {{free}} MB can be used.',
    'Disque trop plein : il faut jusqu’à {{megabytes}} Mo, et {{free}} Mo sont utilisables.',
  ],
  notStoring: [
    'This window can’t store them yet. Reload it and try again.',
    'Cette fenêtre ne peut pas encore les conserver. Rechargez-la et réessayez.',
  ],
  manyTiles: ['Fetch {{tiles}} map tiles?', 'Télécharger {{tiles}} tuiles ?'],
  manyTilesBody: [
    'They take about {{megabytes}} MB, for: {{routes}}. To fetch fewer, leave routes out.',
    'Environ {{megabytes}} Mo, pour : {{routes}}. Pour en télécharger moins, décochez des routes.',
  ],
  fetchTiles: ['Fetch them', 'Télécharger'],
  withoutTiles: ['Without tiles', 'Sans tuiles'],
  chooseRoutes: ['Choose other routes', 'D’autres routes'],
  storage: ['Storage', 'Stockage'],
  used: ['Used', 'Utilisé'],
  quota: ['Quota', 'Quota'],
  tiles: ['Cached tiles', 'Tuiles en cache'],
  weatherCache: ['Weather cache', 'Cache météo'],
  gribFiles: ['GRIB files', 'Fichiers GRIB'],
  ampZones: ['Marine areas (AMP)', 'Zones marines (AMP)'],
  pingRegulations: ['Regulations (PING)', 'Réglementations (PING)'],
  swCached: ['SW entries', 'Entrées SW'],
  clearCaches: ['Clear all caches', 'Vider tous les caches'],
  clearTitle: ['Clear all caches?', 'Vider tous les caches ?'],
  clearBody: [
    'Map tiles and forecasts are deleted, including those prepared for a passage. The program, received messages, your charts, GRIB files, routes and logbooks stay.',
    'Les tuiles et les prévisions sont supprimées, même celles préparées pour une traversée. Le programme, les messages reçus, vos cartes, fichiers GRIB, routes et journaux restent.',
  ],
  keep: ['Keep them', 'Les garder'],
  clearSuccess: ['Caches cleared', 'Caches vidés'],
  clearError: ['Failed to clear caches', 'Échec du vidage des caches'],
});
