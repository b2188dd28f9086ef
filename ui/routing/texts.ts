import { defineTexts } from '../core/i18n/texts';
import { weatherNames } from '../core/i18n/weatherNames';
import { land } from '../geo/texts';

/** Names of the verdicts. */
export const verdicts = defineTexts({
  GO: ['GO', 'GO'],
  CAUTION: ['CAUTION', 'PRUDENCE'],
  WAIT: ['WAIT', 'ATTENTE'],
  CHECKING: ['Still checking…', 'Vérification en cours…'],
});

/** Texts of the routing tab, of its results on the chart, and of the notices about a run. */
export const isochrone = defineTexts({
  title: ['Weather routing', 'Routage météo'],
  tabs: ['Weather routing', 'Routage météo'],
  tabConfig: ['Config', 'Config'],
  tabResults: ['Results', 'Résultats'],
  tabPareto: ['Pareto', 'Pareto'],
  paretoTooltip: [
    'Other routes: faster ones, and more comfortable ones',
    'D’autres routes : plus rapides, ou plus confortables',
  ],
  tabPlanner: ['Planner', 'Planificateur'],
  tabWindows: ['Departures', 'Départs'],
  howItWorks: [
    'Finds the best passage for your route in the forecast: round land, bad weather and forbidden zones.',
    'Trouve dans les prévisions la meilleure traversée pour votre route, en évitant la terre, le mauvais temps et les zones interdites.',
  ],
  howItWorksGrib: [
    'Finds the best passage for your route in your GRIB file and the forecasts on board: round land, bad weather and forbidden zones.',
    'Trouve dans votre fichier GRIB et les prévisions à bord la meilleure traversée pour votre route, en évitant la terre, le mauvais temps et les zones interdites.',
  ],
  howItWorksClim: [
    'No forecast reaches this departure. The passage is routed in typical weather of that month: a guide to plan by, not a forecast.',
    'Aucune prévision n’atteint ce départ. La traversée est calculée dans un temps typique du mois : un repère pour planifier, pas une prévision.',
  ],
  legendSail: ['Sail', 'Voile'],
  legendMotor: ['Motor', 'Moteur'],
  legendComfort: ['Comfort', 'Confort'],
  objective: ['Objective', 'Objectif'],
  fastest: ['Fastest', 'Rapide'],
  safest: ['Safest', 'Sûr'],
  comfortable: ['Comfortable', 'Confortable'],
  balanced: ['Balanced', 'Équilibré'],
  leastFuel: ['Least fuel', 'Sobre'],
  departureHistory: ['Computed departures', 'Départs calculés'],
  clearHistory: ['Delete the others', 'Supprimer les autres'],
  deleteDeparture: ['Delete the run of {{departure}}', 'Supprimer le calcul du {{departure}}'],
  runComputed: ['Computed {{time}}', 'Calculé {{time}}'],
  maxWind: ['Maximum wind', 'Vent maximal'],
  compute: ['Compute', 'Calculer'],
  clear: ['Clear', 'Effacer'],
  progress: ['Routing', 'Routage en cours'],
  firstPassage: [
    'A first route is found. Looking for a better compromise: the arrival can still change.',
    'Une première route est trouvée. Recherche d’un meilleur compromis : l’arrivée peut encore changer.',
  ],
  fetchingWeather: ['Fetching the weather', 'Récupération de la météo'],
  waiting: [
    'Weather service limit reached: continuing in a moment.',
    'Limite du service météo atteinte : reprise dans un instant.',
  ],
  noPolar: [
    "Choose your boat's polar in the Route tab to compute a passage. It is for sails: the times of a motorboat are in the Stats tab.",
    'Choisissez la polaire du bateau dans l’onglet Route pour calculer une traversée. Elle est faite pour la voile : les durées d’un bateau à moteur sont dans l’onglet Stats.',
  ],
  noResults: ['No passage is computed yet.', 'Aucune traversée n’est encore calculée.'],
  noPareto: [
    'No trade-offs yet. They come with the computed passage.',
    'Pas encore de compromis. Ils viennent avec la traversée calculée.',
  ],
  noParetoPartial: [
    'There are no trade-offs: the computed passage does not reach the destination.',
    'Pas de compromis : la traversée calculée n’atteint pas la destination.',
  ],
  noWay: [
    'There is no way by water between these waypoints that keeps clear of your forbidden zones.',
    'Aucun passage par l’eau ne relie ces waypoints hors de vos zones interdites.',
  ],
  noWayByWater: [
    'There is no way by water between these waypoints.',
    'Aucun passage par l’eau ne relie ces waypoints.',
  ],
  farFromSea: [
    '{{waypoint}} lies too far from open water. Move it to the river mouth or the coast.',
    '{{waypoint}} est trop loin de l’eau libre. Déplacez-le à l’embouchure ou sur la côte.',
  ],
  inZone: [
    '{{waypoint}} lies in your forbidden zone {{number}}. Move it, or switch the zone off.',
    '{{waypoint}} se trouve dans votre zone interdite {{number}}. Déplacez-le ou désactivez la zone.',
  ],
  tooLong: [
    'The way by water is too long to be found at once. Add a waypoint on the way, such as a cape to round.',
    'La route par l’eau est trop longue pour être trouvée d’un coup. Ajoutez un waypoint en chemin, par exemple un cap à passer.',
  ],
  onePlace: ['All waypoints are at the same place.', 'Tous les waypoints sont au même endroit.'],
  noStart: [
    'At the departure the weather is beyond your limits: {{wind}} kts of wind, {{wave}} m of sea. Leave later, or allow more.',
    'Au départ, la météo dépasse vos limites : {{wind}} kts de vent, {{wave}} m de mer. Partez plus tard ou acceptez davantage.',
  ],
  noStartGusts: [
    'At the departure the weather is beyond your limits: {{wind}} kts of wind, {{gust}} in gusts, {{wave}} m of sea. Leave later, or allow more.',
    'Au départ, la météo dépasse vos limites : {{wind}} kts de vent, {{gust}} en rafales, {{wave}} m de mer. Partez plus tard ou acceptez davantage.',
  ],
  roughSoon: [
    'Within {{hours}} h of the departure the weather is beyond your limits: {{wind}} kts of wind, {{wave}} m of sea. Leave at another time, or allow more.',
    'Dans les {{hours}} h après le départ, la météo dépasse vos limites : {{wind}} kts de vent, {{wave}} m de mer. Partez à un autre moment ou acceptez davantage.',
  ],
  roughSoonGusts: [
    'Within {{hours}} h of the departure the weather is beyond your limits: {{wind}} kts of wind, {{gust}} in gusts, {{wave}} m of sea. Leave at another time, or allow more.',
    'Dans les {{hours}} h après le départ, la météo dépasse vos limites : {{wind}} kts de vent, {{gust}} en rafales, {{wave}} m de mer. Partez à un autre moment ou acceptez davantage.',
  ],
  noWeather: [
    'The weather data end before this departure. Load a longer file, or leave earlier.',
    'Les données météo s’arrêtent avant ce départ. Chargez un fichier plus long ou partez plus tôt.',
  ],
  noWindAtStart: [
    'No wind is known where and when the passage begins. Load a file that covers the departure, or leave from elsewhere.',
    'Aucun vent n’est connu au lieu et à l’heure du départ. Chargez un fichier qui couvre le départ ou partez d’ailleurs.',
  ],
  gribLeftOut: [
    'The GRIB file has no wind for this passage and time, so the forecast service was used.',
    'Le fichier GRIB n’a pas de vent pour cette traversée à cette date : le service de prévision a été utilisé.',
  ],
  gribLeftOutClim: [
    'The GRIB file has no wind for this passage and time, so typical weather of the month was used.',
    'Le fichier GRIB n’a pas de vent pour cette traversée à cette date : un temps typique du mois a été utilisé.',
  ],
  noWind: [
    'The forecast service has no wind for this passage.',
    'Le service de prévision n’a pas de vent pour cette traversée.',
  ],
  noWaves: [
    'The weather data include no sea state. Times, limits and scores are based on the wind alone.',
    'Les données météo ne contiennent pas l’état de la mer. Durées, limites et scores ne tiennent compte que du vent.',
  ],
  noGusts: [
    'The weather data include no gusts. Limits and scores assume the usual 1.3 times the wind: real gusts can be stronger.',
    'Les données météo ne contiennent pas de rafales. Limites et scores supposent des rafales de 1,3 fois le vent : les vraies peuvent être plus fortes.',
  ],
  noStreams: [
    'Some tidal streams on the way could not be loaded. Where one is missing, this passage is computed without it.',
    'Certains courants de marée de la route n’ont pas pu être chargés. Là où il en manque un, la traversée est calculée sans courant.',
  ],
  seaEnds: [
    'Waves are forecast for the first {{hours}} h only. After that the sea is unknown, and only the wind counts.',
    'Les vagues ne sont prévues que pour les {{hours}} premières heures. Ensuite, la mer est inconnue et seul le vent compte.',
  ],
  roughEnd: [
    '{{hours}} h after this route ends, the weather there is beyond your limits, with up to {{wind}} kts of wind.',
    'Là où cette route s’arrête, la météo dépasse vos limites {{hours}} h plus tard, avec jusqu’à {{wind}} kts de vent.',
  ],
  roughAfter: [
    'Within {{hours}} h of the arrival, the weather there is beyond your limits. If you are late, you will meet it at sea.',
    'Dans les {{hours}} h après l’arrivée, la météo y dépasse vos limites. En cas de retard, vous la rencontrez en mer.',
  ],
  race: [
    'This route meets a tidal race: {{rate}} kts of stream in a sea of {{wave}} m. Pass it near slack water, or go round it.',
    'Cette route rencontre un raz : {{rate}} kts de courant dans {{wave}} m de mer. Passez-le près de l’étale, ou contournez-le.',
  ],
  seaGaps: [
    'The sea is unknown for {{hours}} h of this passage. There only the wind counts.',
    'La mer est inconnue pendant {{hours}} h de cette traversée. Seul le vent y compte.',
  ],
  climate: [
    'Routed in typical weather of that month, not in a forecast. Compute it again when a forecast reaches the departure.',
    'Calculée dans un temps typique du mois, pas dans une prévision. Recalculez-la dès que les prévisions atteignent le départ.',
  ],
  oldForecast: [
    'The forecast was {{age}} old: the weather service gave no newer one.',
    'Les prévisions dataient de {{age}} : le service météo n’en a pas donné de plus récentes.',
  ],
  oldFile: [
    'The forecast in the GRIB file was {{age}} old. Load a newer one before you decide.',
    'La prévision du fichier GRIB datait de {{age}}. Chargez-en une plus récente avant de décider.',
  ],
  fileReplaced: [
    'The GRIB file is older than the forecasts on board, which count in its place.',
    'Le fichier GRIB est plus ancien que les prévisions à bord, qui comptent à sa place.',
  ],
  startsLater: [
    'The GRIB file begins at {{time}}. This passage leaves then, not earlier.',
    'Le fichier GRIB commence à {{time}}. Cette traversée part à cette heure-là, pas plus tôt.',
  ],
  gaps: [
    'This weather has no wind for part of the sea around the passage. No route leads through there.',
    'Cette météo n’a pas de vent pour une partie de la mer autour de la traversée. Aucune route n’y passe.',
  ],
  bridged: [
    'Some hours are missing in this forecast. They are taken from the hours around them.',
    'Il manque des heures dans cette prévision. Elles sont déduites des heures voisines.',
  ],
  directRoute: ['Direct', 'Directe'],
  optimizedRoute: ['Optimised', 'Optimisée'],
  comparison: ['Comparison', 'Comparaison'],
  distanceNm: ['Distance', 'Distance'],
  duration: ['Duration', 'Durée'],
  durationInForecast: ['Duration by the forecast', 'Durée selon la prévision'],
  durationOfPart: ['Duration of this part', 'Durée de cette partie'],
  durationInClimate: ['Duration in typical weather', 'Durée par temps typique'],
  eta: ['Arrival', 'Arrivée'],
  maxWindEncountered: ['Maximum wind', 'Vent maximal'],
  windiest: ['Met at', 'Rencontré'],
  maxWaveEncountered: ['Maximum wave', 'Vague maximale'],
  safetyScore: ['Safety score', 'Score de sécurité'],
  comfortScore: ['Comfort score', 'Score de confort'],
  scoreAtMost: ['{{score}}, sea unknown', '{{score}}, mer inconnue'],
  scoreWithoutGusts: ['{{score}}, gusts unknown', '{{score}}, rafales inconnues'],
  difficulty: ['Difficulty', 'Difficulté'],
  sailingHours: ['Under sail', 'À la voile'],
  motoringHours: ['Under engine', 'Au moteur'],
  fuel: ['Fuel', 'Carburant'],
  timeSaved: ['Time saved: {{time}}', 'Temps gagné : {{time}}'],
  smoothed: ['{{raw}} points smoothed to {{smooth}}', '{{raw}} points lissés en {{smooth}}'],
  tidalStreams: ['Tidal streams: {{names}}', 'Courants de marée : {{names}}'],
  streamsGoneRound: [
    'This route goes round the tidal stream near {{names}}, which is known only within {{nm}} NM of there. Beyond that, the router assumes no stream, though it can be strong. Look it up in a tidal atlas, or leave with a fair stream.',
    'Cette route contourne un courant de marée (près de : {{names}}), connu à {{nm}} NM à la ronde seulement. Au-delà, le routeur n’en compte aucun, alors qu’il peut être fort. Consultez un atlas des courants de marée ou partez avec le courant portant.',
  ],
  kwonActive: ['Includes the speed lost in waves', 'Comprend la vitesse perdue dans les vagues'],
  crossSeaRouteHigh: ['High cross sea', 'Mer très croisée'],
  crossSeaRouteModerate: ['Moderate cross sea', 'Mer croisée modérée'],
  closedLeg: [
    'A leg crosses land, a reef, a bank or a dam. Check the route on a chart before you sail it.',
    'Une étape traverse la terre, un récif, un banc ou une digue. Vérifiez la route sur une carte avant de la suivre.',
  ],
  endedEarly: [
    'This run ended early: not all trade-offs and departures were searched. Compute it again to have them.',
    'Ce calcul s’est arrêté avant la fin : il manque des compromis ou des départs. Recalculez pour les obtenir.',
  ],
  routeChanged: [
    'The route has changed since. Compute it again.',
    'La route a changé depuis. Recalculez-la.',
  ],
  boatMoved: [
    'The boat lies at another place now. Compute again from there.',
    'Le bateau est maintenant à un autre endroit. Recalculez à partir de là.',
  ],
  boatChanged: [
    'These figures were computed with another polar. Compute again with this one.',
    'Ces chiffres viennent d’une autre polaire. Recalculez avec celle-ci.',
  ],
  zonesAdded: [
    'A forbidden zone was added since, and this route does not take it into account. Compute it again.',
    'Une zone interdite a été ajoutée depuis, et cette route l’ignore. Recalculez-la.',
  ],
  limitsLowered: [
    'This was computed with higher safety limits than yours are now. Compute it again.',
    'Ce calcul admettait plus de vent ou de mer que vos limites actuelles. Recalculez.',
  ],
  weatherWorse: [
    'The forecast has become worse since: {{what}}. Compute again.',
    'La prévision est devenue plus mauvaise depuis : {{what}}. Recalculez.',
  ],
  formerRun: ['These figures are from the previous run.', 'Ces chiffres viennent du calcul précédent.'],
  formerRunShort: ['Previous run', 'Calcul précédent'],
  otherDeparture: [
    'These are the figures of the departure {{time}}, not of the planned one.',
    'Ces chiffres sont ceux du départ du {{time}}, pas de celui qui est prévu.',
  ],
  computedAgo: [
    'Computed {{age}} ago, with the weather known then.',
    'Calculée il y a {{age}}, avec la météo connue alors.',
  ],
  found: ['Route found: {{nm}} NM in {{time}}', 'Route trouvée : {{nm}} NM en {{time}}'],
  partialTitle: ['Partial route', 'Route partielle'],
  partialHint: [
    'No way to the destination was found in known weather within your limits. The route stops {{nm}} NM short of it. Leave at another time, allow more wind or sea, or split the passage.',
    'Aucun passage jusqu’à destination n’a été trouvé dans une météo connue et dans vos limites. La route s’arrête à {{nm}} NM du but. Changez de départ, acceptez plus de vent ou de mer, ou découpez la traversée.',
  ],
  chartEta: ['ETA: {{time}}', 'ETA : {{time}}'],
  etaSoFar: ['ETA so far: {{time}}', 'ETA pour l’instant : {{time}}'],
  partialEnd: ['Route ends {{time}}', 'Fin de route {{time}}'],
  partialBarredTitle: [
    'Partial route: bad weather bars the way',
    'Route partielle : le mauvais temps barre le passage',
  ],
  partialBarredHint: [
    'Weather beyond your limits bars the way for as long as the forecast reaches. The route stops {{nm}} NM short of the destination. Leave at another time, or wait for a forecast in which it has passed.',
    'Une météo au-delà de vos limites barre le passage jusqu’à la fin des prévisions. La route s’arrête à {{nm}} NM du but. Changez de départ ou attendez des prévisions où elle est passée.',
  ],
  partialGribTitle: ['Partial route: the weather ends', 'Route partielle : météo épuisée'],
  partialGribHint: [
    'The weather data end before the arrival ({{shortfall}} h are missing). The route stops {{nm}} NM short of the destination. Compute again with a newer forecast or a longer GRIB file, or split the passage.',
    'Les données météo s’arrêtent avant l’arrivée ({{shortfall}} h manquantes). La route s’arrête à {{nm}} NM du but. Recalculez avec une prévision plus récente ou un GRIB plus long, ou découpez la traversée.',
  ],
  arrivalStrategy: ['Arrival', 'Arrivée'],
  strategySameSpeed: ['Same speed', 'Même vitesse'],
  strategyMatchEta: ['Match arrival', 'Même arrivée'],
  matchEtaExplain: [
    'The same track, sailed slower, to arrive when the direct route would.',
    'La même trace, parcourue plus lentement, pour arriver en même temps que la route directe.',
  ],
  matchEtaLabel: ['Slower', 'Ralentie'],
  noDirectWind: [
    'The wind on the direct route is not fully known, so there is no arrival time to match.',
    'La route directe traverse une zone sans vent connu : aucune arrivée à égaler.',
  ],
  noMatchEta: [
    'This route is not faster than the direct one, so there is nothing to slow down.',
    'Cette route n’est pas plus rapide que la directe : rien à ralentir.',
  ],
  avgSpeed: ['Average speed', 'Vitesse moyenne'],
  importRoute: ['Import as a new route', 'Importer comme nouvelle route'],
  imported: ['Imported: it is your active route now.', 'Importée : c’est maintenant votre route active.'],
  passagePlanned: ['Planned: {{name}}', 'Prévu : {{name}}'],
  wpDeparture: ['Departure', 'Départ'],
  wpArrival: ['Arrival', 'Arrivée'],
  wpWeatherEnds: ['Weather ends here', 'Fin de la météo'],
  wpBarred: ['Bad weather bars the way on', 'Le mauvais temps barre la suite'],
  wpRouteEnds: ['Computed route ends here', 'Fin de la route calculée'],
  paretoTitle: ['Time against safety and comfort', 'Durée contre sécurité et confort'],
  paretoAxisTime: ['Time', 'Durée'],
  paretoAxisScore: ['Score', 'Score'],
  windScores: [
    'Where the sea is unknown, the scores count the wind alone.',
    'Là où la mer est inconnue, les scores ne comptent que le vent.',
  ],
  paretoRoutes: {
    one: ['{{count}} route', '{{count}} route'],
    other: ['{{count}} routes', '{{count}} routes'],
  },
  paretoKnee: ['Best compromise', 'Meilleur compromis'],
  paretoSelected: ['Selected', 'Sélectionnée'],
  paretoVariant: [
    'Route {{number}}: {{time}}, {{score}} points',
    'Route {{number}} : {{time}}, {{score}} points',
  ],
  showAllRoutes: ['Show all routes on the chart', 'Afficher toutes les routes sur la carte'],
  paretoSelectedRoute: ['Selected route', 'Route sélectionnée'],
  paretoKneeExplain: [
    'The best compromise: beyond it, more time gains little safety or comfort.',
    'Le meilleur compromis : au-delà, plus de temps apporte peu de sécurité ou de confort.',
  ],
  modeMotor: ['Motor', 'Moteur'],
  modeSail: ['Sail', 'Voile'],
  dayDistance: ['Distance sailed: {{nm}} NM', 'Distance parcourue : {{nm}} NM'],
  daySpeed: ['Avg speed: {{kn}} kts', 'Vitesse moy. : {{kn}} kts'],
  daySlow: ['Slow progress — light or adverse wind', 'Progression lente — vent faible ou défavorable'],
  windTooltip: ['Wind: {{speed}} kts @ {{direction}}°', 'Vent : {{speed}} kts @ {{direction}}°'],
  twaTooltip: ['TWA: {{twa}}° · Waves: {{height}}m', 'TWA : {{twa}}° · Vagues : {{height}} m'],
  comfortTooltip: ['Comfort: {{score}}% — {{name}}', 'Confort : {{score}} % — {{name}}'],
  seaUnknown: ['Sea unknown', 'Mer inconnue'],
  comfortGood: ['Comfortable', 'Confortable'],
  comfortFair: ['Moderate', 'Modéré'],
  comfortPoor: ['Rough', 'Difficile'],
  arrowHint: ['Color = comfort, number = wind (kts)', 'Couleur = confort, chiffre = vent (kts)'],
  underWay: [
    'Under way the passage begins where the boat is, now. Departures are not compared: she has left.',
    'En route, la traversée commence là où se trouve le bateau, maintenant. Les départs ne sont pas comparés : il est déjà parti.',
  ],
  noPosition: [
    'The boat is under way, but her position is unknown.',
    'Le bateau est en route, mais sa position est inconnue.',
  ],
  beyondLimits: [
    '{{hours}} beyond your limits: no way out of the bad weather is shorter.',
    '{{hours}} au-delà de vos limites : aucune issue du mauvais temps n’est plus courte.',
  ],
});

/** Advantages of a route that is slower than the direct one. */
export const gained = defineTexts({
  for: [
    'This way takes {{time}} longer than the direct one. It gains: {{gains}}.',
    'Cette route prend {{time}} de plus que la directe. Elle y gagne : {{gains}}.',
  ],
  nothing: [
    'This way takes {{time}} longer than the direct one, without less wind, sea or time under engine.',
    'Cette route prend {{time}} de plus que la directe, sans moins de vent, de mer ou d’heures au moteur.',
  ],
  wind: [
    'less wind ({{wind}} kts instead of {{other}})',
    'moins de vent ({{wind}} kts au lieu de {{other}})',
  ],
  waves: [
    'lower waves ({{wave}} m instead of {{other}})',
    'des vagues plus basses ({{wave}} m au lieu de {{other}})',
  ],
  motor: ['{{time}} less under engine', '{{time}} de moins au moteur'],
  safetyScore: [
    'more safety ({{score}} instead of {{other}})',
    'plus de sécurité ({{score}} au lieu de {{other}})',
  ],
  comfortScore: [
    'more comfort ({{score}} instead of {{other}})',
    'plus de confort ({{score}} au lieu de {{other}})',
  ],
});

/** Texts about the waits on a routed passage. */
export const waiting = defineTexts({
  title: ['The boat has to wait on this passage', 'Cette traversée comporte une attente'],
  beyondLimits: [
    'If you sail on without waiting, you will meet weather beyond your limits.',
    'Continuer sans attendre, c’est rencontrer une météo au-delà de vos limites.',
  ],
  leaveLater: [
    'A later departure may not have to wait: compare them under "Departures".',
    'Un départ plus tardif peut éviter l’attente : comparez-les sous « Départs ».',
  ],
  forWeather: [
    'Waits {{time}} at {{place}} for bad weather to pass, from {{begin}} to {{end}}',
    'Attend {{time}} à {{place}} que le mauvais temps passe, du {{begin}} au {{end}}',
  ],
  forStream: [
    'Waits {{time}} at {{place}} for the stream to turn, from {{begin}} to {{end}}',
    'Attend {{time}} à {{place}} la renverse du courant, du {{begin}} au {{end}}',
  ],
  hours: ['Waiting', 'En attente'],
});

/** Texts of the table of departures, with the reasons for their verdicts. */
export const departures = defineTexts({
  matrixTitle: ['Departures compared', 'Départs comparés'],
  best: ['Best departure{{objective}}: {{departure}}', 'Meilleur départ{{objective}} : {{departure}}'],
  bestSoFar: [
    'Best departure so far{{objective}}: {{departure}}',
    'Meilleur départ pour l’instant{{objective}} : {{departure}}',
  ],
  isBest: ['Best departure', 'Meilleur départ'],
  bestElsewhere: [
    'It is the best of all departures searched for this route, those of “Departures” and “Planner” together.',
    'C’est le meilleur de tous les départs calculés pour cette route, ceux de « Départs » et du « Planificateur » réunis.',
  ],
  noneGo: ['None of these is a GO.', 'Aucun de ces départs n’est un GO.'],
  weatherBetter: [
    'In the newest forecast the route as drawn is a GO.',
    'Dans la dernière prévision, la route telle que tracée est un GO.',
  ],
  mildest: ['The mildest: {{departure}}', 'Le moins mauvais : {{departure}}'],
  noLaterGo: [
    'Nor is any later one, as far as the forecast reaches. Compute again when a newer one is out.',
    'Aucun départ plus tardif non plus, aussi loin que va la prévision. Recalculez avec la prochaine.',
  ],
  againFrom: ['Compute again from {{departure}}', 'Recalculer à partir du {{departure}}'],
  partOnly: [
    'The forecast ends before the arrival: judged by the first {{percent}} % of the way only',
    'La prévision finit avant l’arrivée : évalué sur les premiers {{percent}} % de la route seulement',
  ],
  askAgain: [
    'The weather on the rest of it is not known yet: compute again with each newer forecast.',
    'La météo du reste n’est pas encore connue : recalculez à chaque nouvelle prévision.',
  ],
  formerRoute: [
    'These departures belong to the trade-off chosen before. Compute again to compare them for this one.',
    'Ces départs correspondent au compromis choisi auparavant. Recalculez pour les comparer avec celui-ci.',
  ],
  climate: [
    'No forecast reaches these departures. They are computed in made-up weather, typical of the month: their differences are random, and no day is better than another. Compare again within 7 days of leaving.',
    'Aucune prévision n’atteint ces départs. Ils naviguent dans un temps fictif, typique du mois : leurs différences sont dues au hasard et aucun jour n’est meilleur qu’un autre. Comparez de nouveau dans les 7 jours avant le départ.',
  ],
  missing: [
    'Cancelled before all were searched: {{found}} of {{total}} departures are compared.',
    'Annulé avant la fin : {{found}} départs sur {{total}} sont comparés.',
  ],
  eta: ['ETA (UTC)', 'ETA (UTC)'],
  duration: ['Duration', 'Durée'],
  avgWind: ['Mean wind', 'Vent moyen'],
  maxWind: ['Max. wind', 'Vent max.'],
  maxGust: weatherNames.gusts,
  maxWave: ['Max. wave', 'Vague max.'],
  comfort: ['Comfort', 'Confort'],
  safety: ['Safety', 'Sécurité'],
  score: ['Score', 'Score'],
  failed: ['Computation failed', 'Échec du calcul'],
  noWeather: ['No weather known for this departure', 'Aucune météo connue pour ce départ'],
  noStart: ['Weather beyond your limits at the departure', 'Météo au-delà de vos limites au départ'],
  weatherEnds: ['The forecast ends before the arrival', 'La prévision finit avant l’arrivée'],
  partial: ['No way to the destination within your limits', 'Pas de passage jusqu’au but dans vos limites'],
  windUnknown: ['Wind unknown on part of the way', 'Vent inconnu sur une partie de la route'],
  seaUnknown: ['Sea unknown on part of the way', 'Mer inconnue sur une partie de la route'],
  gustUnknown: ['Gusts unknown', 'Rafales inconnues'],
  pressureUnknown: [
    'Pressure unknown: a fall can’t be seen',
    'Pression inconnue : une baisse ne se verrait pas',
  ],
  race: [
    'Tidal race: {{rate}} kts of stream in a sea of {{wave}} m',
    'Raz : {{rate}} kts de courant dans {{wave}} m de mer',
  ],
  roughAfter: ['Bad weather soon after the arrival', 'Mauvais temps peu après l’arrivée'],
  passed: ['Passed', 'Passé'],
  climateRough: [
    'Strong wind or a rough sea is typical of the month',
    'Vent fort ou mer formée sont typiques du mois',
  ],
  climateOnly: ['Typical weather of the month, no forecast', 'Temps typique du mois, pas une prévision'],
  oldWeather: ['The forecast is more than a day old', 'La prévision a plus d’un jour'],
  changed: ['Computed before the last changes', 'Calculé avant les derniers changements'],
  openGale: [
    'A GRIB file ends with a gale close to the way, which may reach it',
    'Un fichier GRIB finit sur un coup de vent près de la route, qui peut l’atteindre',
  ],
  unsure: [
    'Other runs of the forecast differ, or end too early',
    'Les autres calculs de la prévision diffèrent ou finissent trop tôt',
  ],
  streamUnknown: [
    'Goes round a tidal race, through unknown streams',
    'Contourne un raz, dans des courants inconnus',
  ],
  streamsMissing: [
    'Tidal streams unknown on part of the way',
    'Courants de marée inconnus sur une partie de la route',
  ],
  rough: ['{{what}} on the way', '{{what}} en route'],
  beyondLimits: ['Beyond your “Never” limits', 'Au-delà de vos limites « Jamais »'],
  reachesWarnings: [
    'Favourable conditions, though some of the weather on the way reaches your warning limits',
    'Conditions favorables, mais en route le temps atteint par moments vos limites d’alerte',
  ],
  leaveBy: [
    'Leave by {{time}}: soon after that, the stream makes this way dangerous',
    'Partez à {{time}} au plus tard : peu après, le courant rend cette route dangereuse',
  ],
  deepLow: ['A deep low on the way', 'Dépression creuse en route'],
  zone: [
    'The route leads through your forbidden zone {{zone}}',
    'La route traverse votre zone interdite {{zone}}',
  ],
  closedLegs: ['The route crosses {{crossed}}', 'La route traverse {{crossed}}'],
  legsUnchecked: land.unchecked,
  ofWind: ['{{knots}} kts of wind', '{{knots}} kts de vent'],
  ofGusts: ['gusts of {{knots}} kts', 'rafales de {{knots}} kts'],
  ofSea: ['{{metres}} m of sea', '{{metres}} m de mer'],
  strongCurrent: ['The current is stronger than the boat', 'Le courant est plus fort que le bateau'],
  galeBehind: [
    'Less than {{hours}} hours ahead of {{wind}} kts of mean wind: if you are late, you will meet it',
    'Moins de {{hours}} heures d’avance sur {{wind}} kts de vent moyen : en cas de retard, vous le rencontrez',
  ],
  galeAhead: [
    'Less than {{hours}} hours behind {{wind}} kts of mean wind: if it lasts longer, you will meet it',
    'Moins de {{hours}} heures derrière {{wind}} kts de vent moyen : s’il dure plus longtemps, vous le rencontrez',
  ],
  someBar: ['A bar on the way', 'Une barre sur la route'],
  breakingBar: [
    '{{bar}} breaks in an onshore sea, and {{wave}} m are forecast there',
    '{{bar}} déferle par mer du large, et {{wave}} m y sont prévus',
  ],
  breakingSea: [
    'Breaking sea: {{wave}} m every {{period}} s',
    'Mer déferlante : {{wave}} m toutes les {{period}} s',
  ],
  pressureFall: [
    'The pressure falls by {{fall}} hPa in {{hours}} hours',
    'La pression baisse de {{fall}} hPa en {{hours}} heures',
  ],
  crossSea: ['Dangerous cross sea: {{angle}}°', 'Mer croisée dangereuse : {{angle}}°'],
  periodUnknown: [
    'Sea of {{wave}} m, wave period unknown: it may be breaking',
    'Mer de {{wave}} m, période inconnue : elle peut déferler',
  ],
  opposingWind: ['Wind against current: dangerous sea', 'Vent contre courant : mer dangereuse'],
  cyclone: [
    'The forecast cone of cyclone {{name}} lies on the way',
    'Le cône de prévision du cyclone {{name}} est sur la route',
  ],
  cycloneNear: [
    'Cyclone {{name}} is forecast {{nm}} NM from the boat, {{time}}',
    'Le cyclone {{name}} est prévu à {{nm}} NM du bateau, {{time}}',
  ],
  cycloneLater: [
    'Where cyclone {{name}} will be by then is not known',
    'La position du cyclone {{name}} à ce moment-là n’est pas connue',
  ],
  unnamed: ['without a name', 'sans nom'],
  noAdvisories: [
    'Cyclone season, without current cyclone advisories',
    'Saison des cyclones, sans bulletin cyclonique récent',
  ],
  cyclonesUnchecked: ['Not checked for cyclones yet', 'Cyclones pas encore vérifiés'],
  leaveThen: ['Leave then', 'Choisir ce départ'],
  planned: ['Planned', 'Prévu'],
  plannedAsChanged: [
    'Planned, along the route as you changed it',
    'Prévu, sur la route que vous avez modifiée',
  ],
  takeComputed: ['Take the computed way: {{verdict}}', 'Reprendre le tracé calculé : {{verdict}}'],
  noFix: ['The boat’s position is uncertain', 'La position du bateau est incertaine'],
  arrived: ['The boat has reached the end of this route', 'Le bateau est arrivé au bout de cette route'],
  galeMeasured: [
    'The boat measures more wind than was forecast: see the instruments',
    'Le bateau mesure plus de vent que prévu : voyez les instruments',
  ],
  fallMeasured: [
    'The barometer on board falls as before a gale',
    'Le baromètre du bord baisse comme avant un coup de vent',
  ],
});

/** Texts of the planner that finds the departure for a wanted arrival. */
export const arriveBy = defineTexts({
  title: ['Arrive by', 'Arriver avant'],
  targetLabel: ['Target arrival (UTC)', 'Arrivée souhaitée (UTC)'],
  leaveBy: ['Latest departure in time', 'Dernier départ à temps'],
  idealAround: [
    'Estimated between two computed departures: leave by {{time}}',
    'Estimé entre deux départs calculés : partez avant {{time}}',
  ],
  early: ['{{hm}} early', '{{hm}} d’avance'],
  late: ['{{hm}} late', '{{hm}} de retard'],
  unknown: ['Arrival unknown', 'Arrivée inconnue'],
  inTime: ['In time', 'À temps'],
  notInTime: ['Not advised', 'Déconseillé'],
  noneFeasible: [
    'None of these departures is known to arrive safely by this time.',
    'Aucun de ces départs n’arrive à coup sûr et sans danger avant cette heure.',
  ],
});

/** Texts of the ensemble routes. */
export const ensembleRouting = defineTexts({
  none: [
    'none computed yet. The button for them is below the results in the tab “Routing”',
    'aucune calculée. Le bouton est sous les résultats, dans l’onglet « Routage »',
  ],
  title: ['How sure is it?', 'Quelle certitude ?'],
  intro: [
    'Sails this passage through every run of an ensemble forecast, and shows how far the arrivals spread.',
    'Parcourt cette traversée dans chaque calcul d’une prévision d’ensemble et montre l’écart des arrivées.',
  ],
  cost: [
    'Takes up to {{calls}} of the 10,000 calls a day that the forecast service allows.',
    'Prend jusqu’à {{calls}} des 10 000 requêtes par jour que permet le service de prévision.',
  ],
  compute: ['Ensemble Routes', 'Routes ensemble'],
  again: ['Compute again', 'Recalculer'],
  clear: ['Clear the ensemble', 'Effacer l’ensemble'],
  cleared: ['Ensemble routes cleared', 'Routes d’ensemble effacées'],
  progress: ['Computing the ensemble members', 'Calcul des membres de l’ensemble'],
  tooFarAhead: [
    'This departure is more than 7 days ahead: it is routed in typical weather, and an ensemble would say nothing of it. Compute again nearer to the day.',
    'Ce départ est à plus de 7 jours : il est calculé dans un temps typique, dont un ensemble ne dirait rien. Recalculez à l’approche du jour.',
  ],
  noneArrives: [
    'The boat is not known to arrive in any member: the ensemble ends too early, or the weather is beyond your limits.',
    'L’arrivée n’est connue dans aucun membre : l’ensemble finit trop tôt ou la météo dépasse vos limites.',
  ],
  formerRoute: [
    'This ensemble was computed for the trade-off chosen before. Compute again for this one.',
    'Cet ensemble a été calculé pour le compromis choisi auparavant. Recalculez pour celui-ci.',
  ],
  passed: [
    'This departure has passed. Compute the passage again for a later one.',
    'Ce départ est passé. Recalculez la traversée pour un départ plus tardif.',
  ],
  high: ['HIGH confidence', 'Confiance ÉLEVÉE'],
  medium: ['MEDIUM confidence', 'Confiance MOYENNE'],
  low: ['LOW confidence', 'Confiance FAIBLE'],
  arrival: ['Duration', 'Durée'],
  mean: ['Mean', 'Moyenne'],
  arrivals: [
    'The members arrive {{first}} to {{last}} UTC, Δ{{nm}} NM half-way',
    'Les membres arrivent de {{first}} à {{last}} UTC, Δ{{nm}} NM à mi-route',
  ],
  spread: ['Spread half-way', 'Écart à mi-route'],
  members: ['Members', 'Membres'],
  forecastAge: ['Ensemble forecast: {{age}} old', 'Prévision d’ensemble : vieille de {{age}}'],
  member: ['Member', 'Membre'],
  partial: [
    'In {{count}} of {{total}} members the boat is not known to arrive. They are not counted in the durations.',
    'Dans {{count}} membres sur {{total}}, l’arrivée n’est pas connue. Ils ne comptent pas dans les durées.',
  ],
  above: ['More than {{kn}} kts of wind on the way', 'Plus de {{kn}} kts de vent en route'],
  ofMembers: ['{{percent}}% of members', '{{percent}} % des membres'],
  maxWind: ['Max wind', 'Vent max'],
  windSpread: ['Wind spread', 'Dispersion du vent'],
  meanWind: ['Mean wind', 'Vent moyen'],
});

/** Titles of the language model's explanations. */
export const explanations = defineTexts({
  route: ['Route analysis', 'Analyse de la route'],
  pareto: ['Trade-off analysis', 'Analyse des compromis'],
  windows: ['Departure analysis', 'Analyse des départs'],
  ensemble: ['Ensemble analysis', 'Analyse de l’ensemble'],
  plan: ['AI Departure Analysis', 'Analyse IA des départs'],
});

/** Texts of the sail plan. */
export const sailPlan = defineTexts({
  noResult: [
    'No passage computed yet. “Compute” is in the tab “Routing”.',
    'Aucune traversée calculée. « Calculer » est dans l’onglet « Routage ».',
  ],
  title: ['Sail plan', 'Plan de voilure'],
  legs: {
    one: ['{{count}} leg', '{{count}} étape'],
    other: ['{{count}} legs', '{{count}} étapes'],
  },
  explanation: [
    'Sails advised for the wind of each leg. Choose one to see it on the chart.',
    'Voiles conseillées pour le vent de chaque étape. Choisissez-en une pour la voir sur la carte.',
  ],
  stronger: [
    'Up to {{wind}} kts are forecast on the way. These sails are for {{planned}} kts at most.',
    'Jusqu’à {{wind}} kts sont prévus en route. Ces voiles sont pour {{planned}} kts au plus.',
  ],
  noTrack: [
    'This passage was computed before sail plans were kept. Compute it again to have one.',
    'Cette traversée a été calculée avant que les plans de voilure ne soient conservés. Recalculez-la pour l’obtenir.',
  ],
  trackingEnable: ['Follow the boat from leg to leg', 'Suivre le bateau d’étape en étape'],
  trackingDisable: ['Stop following the boat', 'Ne plus suivre le bateau'],
  noGps: ['The position of the boat is unknown', 'La position du bateau est inconnue'],
  offRoute: ['The boat is not on this passage.', 'Le bateau n’est pas sur cette traversée.'],
  boatHere: ['The boat is here', 'Le bateau est ici'],
  sails: ['Sails', 'Voiles'],
  until: ['until {{time}}', 'jusqu’au {{time}}'],
  kwonTooltip: ['Waves cost {{pct}} % of the speed', 'Les vagues coûtent {{pct}} % de la vitesse'],
  crossSeaHigh: ['High cross sea', 'Mer très croisée'],
  crossSeaModerate: ['Moderate cross sea', 'Mer croisée modérée'],
  running: ['Running', 'Vent arrière'],
  broad_reach: ['Broad reach', 'Grand largue'],
  beam_reach: ['Beam reach', 'Travers'],
  close_reach: ['Close reach', 'Petit largue'],
  close_hauled: ['Close hauled', 'Près'],
  waiting: ['Waiting', 'En attente'],
  motoring: ['Motoring', 'Moteur'],
});

/** Texts for choosing and importing a polar. */
export const polars = defineTexts({
  boatPolars: ['Boat Polars', 'Polaires du bateau'],
  disabled: ['Disabled (fixed speed)', 'Désactivé (vitesse fixe)'],
  importFile: ['Import polar (CSV, POL)', 'Importer une polaire (CSV, POL)'],
  doubtful: ['Is "{{name}}" right?', '« {{name}} » est-elle juste ?'],
  speed: [
    'It says {{speed}} kts of boat speed at {{angle}}° in {{wind}} kts of wind. Routes would be reckoned with that.',
    'Elle donne {{speed}} kts de vitesse à {{angle}}° par {{wind}} kts de vent. Les routes seraient calculées ainsi.',
  ],
  angle: [
    'It has a wind angle of {{value}}°. They go from 0 to 180°.',
    'Elle contient un angle au vent de {{value}}°. Ils vont de 0 à 180°.',
  ],
  wind: ['It has a wind of {{value}} kts.', 'Elle contient un vent de {{value}} kts.'],
  ends: [
    'It ends at {{value}}° to the wind. Farther off the wind, routes would be reckoned from its last speed.',
    'Elle s’arrête à {{value}}° du vent. Au-delà de cet angle, les routes seraient calculées à partir de sa dernière vitesse.',
  ],
  useAnyway: ['Use it', 'L’utiliser'],
  leaveOut: ['Leave it out', 'L’écarter'],
  unreadable: ['"{{file}}" holds no polar.', '« {{file}} » ne contient pas de polaire.'],
  replaced: ['Polar "{{name}}" replaced', 'Polaire « {{name}} » remplacée'],
  reckonedWith: ['Polar:', 'Polaire :'],
  typical: ['a typical boat, not yours', 'un bateau type, pas le vôtre'],
  chooseYours: ['Choose yours', 'Choisir la vôtre'],
});

/** Texts of the chart's legend for a routed passage. */
export const isochroneLegend = defineTexts({
  title: ['Routing Legend', 'Légende Routage'],
  routeSection: ['Optimized route', 'Route optimisée'],
  sailComfort: ['Sailing — comfortable (≥70%)', 'Voile — confortable (≥70 %)'],
  sailModerate: ['Sailing — moderate (40-70%)', 'Voile — modéré (40-70 %)'],
  sailRough: ['Sailing — rough (<40%)', 'Voile — difficile (<40 %)'],
  sailSeaUnknown: ['Sailing — sea unknown', 'Voile — mer inconnue'],
  motoring: ['Motoring (insufficient wind)', 'Moteur (vent insuffisant)'],
  directRoute: ['Direct route (reference)', 'Route directe (référence)'],
  waits: ['The boat waits here', 'Le bateau attend ici'],
  windSection: ['Wind arrows', 'Flèches de vent'],
  windArrow: ['Wind direction', 'Direction du vent'],
  windSpeed: ['Wind speed (kts)', 'Vitesse du vent (kts)'],
  windColorHint: [
    'Arrow color indicates comfort level, not wind strength. Hover for details.',
    'La couleur des flèches indique le confort, pas la force du vent. Survolez pour les détails.',
  ],
  comfortSection: ['Comfort scale', 'Échelle de confort'],
  rough: ['Rough', 'Difficile'],
  moderate: ['Moderate', 'Modéré'],
  comfortable: ['Comfortable', 'Confortable'],
  daysSection: ['Days', 'Jours'],
  dayHint: ['The boat is here at 00:00 UTC.', 'Le bateau est ici à 00:00 UTC.'],
  frontHint: [
    'How far the boat can be at the start of each day. Lines close together: slow progress.',
    'Jusqu’où le bateau peut être au début de chaque jour. Lignes serrées : progression lente.',
  ],
  interactionHint: [
    'Hover over wind arrows and days for more details.',
    'Survolez les flèches de vent et les jours pour plus de détails.',
  ],
});
