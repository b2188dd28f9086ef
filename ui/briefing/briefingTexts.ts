import { defineTexts } from '../core/i18n/texts';
import { weatherNames } from '../core/i18n/weatherNames';

/** The passage briefing, in the panels and on paper. */
export const briefing = defineTexts({
  title: ['Passage Briefing', 'Briefing de traversée'],
  shortTitle: ['Weather Briefing', 'Briefing météo'],
  print: ['Print / PDF', 'Imprimer / PDF'],
  refresh: ['Fetch the forecast anew', 'Actualiser la prévision'],
  fetching: ['Fetching the forecast on the way…', 'Chargement des prévisions sur la route…'],
  favourable: ['Favourable conditions for this departure', 'Conditions favorables pour ce départ'],
  favourableAhead: [
    'Favourable conditions for the way ahead',
    'Conditions favorables pour la suite de la route',
  ],
  passed: [
    'This departure has passed: nothing is recommended.',
    'Ce départ est passé : rien n’est recommandé.',
  ],
  fetchFailed: ['No new forecast could be fetched.', 'Aucune nouvelle prévision n’a pu être chargée.'],
  leaving: ['Departure {{time}}', 'Départ {{time}}'],
  leavingBerth: ['Departure {{time}} from {{place}}', 'Départ {{time}}, depuis {{place}}'],
  inShort: ['In short', 'En bref'],
  aiNarrative: ['AI Narrative', 'Analyse IA'],
  outdated: ['The text of {{time}} is left out: {{why}}.', 'Le texte du {{time}} est écarté : {{why}}.'],
  overtaken: [
    'This text was written before the latest forecast: where they differ, the figures count.',
    'Ce texte date d’avant la dernière prévision\u00a0: en cas d’écart, les chiffres font foi.',
  ],
  changed: [
    'waypoints, departure or verdict have changed since',
    'waypoints, départ ou verdict ont changé depuis',
  ],
  departurePassed: ['its departure has passed', 'son départ est passé'],
  oldForecast: ['its forecast is more than a day old', 'sa prévision a plus d’un jour'],
  underWay: ['Under way, {{time}} at {{place}}', 'En route, {{time}} à {{place}}'],
});

/** The sentences of `plainBriefing`. */
export const plainTexts = defineTexts({
  synopsis: ['SYNOPSIS', 'SYNOPSIS'],
  passage: [
    '{{nm}} NM in {{hours}}, {{by}}. Arrival {{arrival}}.',
    '{{nm}} NM en {{hours}}, {{by}}. Arrivée {{arrival}}.',
  ],
  bySpeed: ['at {{speed}} kts', 'à {{speed}} kts'],
  byPolar: ['by the polar {{polar}}', 'selon la polaire {{polar}}'],
  underEngine: [
    'Under engine for {{hours}}, where the wind is too light or too far ahead.',
    'Au moteur pendant {{hours}}, là où le vent est trop faible ou trop de face.',
  ],
  pressureFalls: [
    'The barometer falls on the way: {{from}} → {{to}} hPa.',
    'Le baromètre baisse en route : {{from}} → {{to}} hPa.',
  ],
  pressureRises: [
    'The barometer rises on the way: {{from}} → {{to}} hPa.',
    'Le baromètre monte en route : {{from}} → {{to}} hPa.',
  ],
  pressureSteady: [
    'The barometer stays near {{to}} hPa on the way.',
    'Le baromètre reste proche de {{to}} hPa en route.',
  ],
  pressureUnknown: [
    'The pressure is not known all the way.',
    'La pression n’est pas connue sur toute la route.',
  ],
  windAndSea: ['WIND & SEA', 'VENT & MER'],
  strongestWind: [
    'Strongest wind that you meet: {{wind}} kts from {{from}}, force {{force}}, {{time}}.',
    'Vent le plus fort rencontré : {{wind}} kts, secteur {{from}}, force {{force}}, {{time}}.',
  ],
  strongestKnown: [
    'Strongest wind where it is known: {{wind}} kts from {{from}}, force {{force}}, {{time}}.',
    'Vent le plus fort là où il est connu : {{wind}} kts, secteur {{from}}, force {{force}}, {{time}}.',
  ],
  blowsAtEnd: [
    'When the forecast ends, {{wind}} kts still blow on your way, at {{place}}.',
    'À la fin de la prévision, {{wind}} kts soufflent encore sur votre route, à {{place}}.',
  ],
  gusts: ['Gusts up to {{gust}} kts.', 'Rafales jusqu’à {{gust}} kts.'],
  gustsUnknown: ['Gusts are not known all the way.', 'Les rafales ne sont pas connues sur toute la route.'],
  highestSea: ['Highest sea: {{height}} m, {{time}}.', 'Mer la plus formée : {{height}} m, {{time}}.'],
  highestKnown: [
    'Highest sea where it is known: {{height}} m, {{time}}.',
    'Mer la plus formée là où elle est connue\u00a0: {{height}} m, {{time}}.',
  ],
  usual: [
    'Beyond the forecast, {{month}} usually brings about {{wind}} kts from {{from}}, and force 7 or more {{gales}} % of the time. This is not a forecast.',
    'Au-delà des prévisions, {{month}} apporte d’ordinaire environ {{wind}} kts de secteur {{from}}, et force 7 ou plus {{gales}} % du temps. Ce n’est pas une prévision.',
  ],
  withinLimits: [
    'Nothing that you meet reaches your limits.',
    'Rien de ce que vous rencontrez n’atteint vos limites.',
  ],
  elsewhere: [
    'Bad weather on the way, but not while you sail there: {{days}}',
    'Mauvais temps sur la route, mais pas quand vous y naviguez : {{days}}',
  ],
  bestWindow: ['BEST WINDOW', 'MEILLEURE FENÊTRE'],
  quietDays: [
    'No weather beyond your limits anywhere on the way from {{from}} to {{to}}',
    'Aucun temps au-delà de vos limites sur toute la route du {{from}} au {{to}}',
  ],
  noQuietDays: [
    'The forecast shows no days in a row long enough for this passage without weather beyond your limits.',
    'La prévision ne montre pas assez de jours de suite sans temps au-delà de vos limites pour cette traversée.',
  ],
  heatwaves: ['MARINE HEATWAVES', 'VAGUES DE CHALEUR MARINES'],
  severeHeat: {
    one: [
      'Unusually hot sea at one waypoint: {{names}}. In cyclone season, it gives cyclones more energy.',
      'Mer exceptionnellement chaude à un waypoint : {{names}}. En saison, les cyclones y trouvent plus d’énergie.',
    ],
    other: [
      'Unusually hot sea at {{count}} waypoints: {{names}}. In cyclone season, it gives cyclones more energy.',
      'Mer exceptionnellement chaude à {{count}} waypoints : {{names}}. En saison, les cyclones y trouvent plus d’énergie.',
    ],
  },
  mildHeat: {
    one: [
      'Warmer sea than usual at one waypoint: {{names}}. That matters little to the passage.',
      'Mer plus chaude que d’habitude à un waypoint : {{names}}. Cela change peu pour la traversée.',
    ],
    other: [
      'Warmer sea than usual at {{count}} waypoints: {{names}}. That matters little to the passage.',
      'Mer plus chaude que d’habitude à {{count}} waypoints : {{names}}. Cela change peu pour la traversée.',
    ],
  },
  refuges: ['REFUGE OPTIONS', 'POINTS DE REPLI'],
  refugeNames: ['On the way, among others: {{names}}', 'En chemin, entre autres : {{names}}'],
  recommendation: ['RECOMMENDATION', 'RECOMMANDATION'],
});

/** The weather by leg and by day. */
export const legWeather = defineTexts({
  title: ['Weather by Leg', 'Météo par étape'],
  wind: weatherNames.wind,
  gusts: weatherNames.gusts,
  waves: weatherNames.waves,
  pressure: weatherNames.pressure,
  comfort: ['Comfort', 'Confort'],
  comingDays: ['Coming days', 'Prochains jours'],
  anywhere: ['the worst anywhere on the way', 'au pire, où que ce soit sur la route'],
  firstMiles: ['only the first {{looked}} of {{all}} NM', 'seulement les {{looked}} premiers NM sur {{all}}'],
  boatThere: ['You are there', 'Vous y êtes'],
  worstOnLeg: ['Worst on the leg', 'Au pire sur l’étape'],
  youMeet: ['You meet', 'Vous rencontrez'],
  nothing: ['No forecast for this leg', 'Aucune prévision pour cette étape'],
  notReached: [
    'You get there after the end of the forecast.',
    'Vous y arrivez après la fin de la prévision.',
  ],
  partly: ['not all hours known', 'heures en partie inconnues'],
  day: ['Day', 'Jour'],
  arrivalAt: ['arrival {{time}}', 'arrivée {{time}}'],
  risk: ['Your limits', 'Vos limites'],
  within: ['within', 'respectés'],
  warn: ['warning', 'alerte'],
  danger: ['danger', 'danger'],
  unknown: ['unknown', 'inconnu'],
});

/** The tides at the departure and the arrival. */
export const tideTexts = defineTexts({
  title: ['Tides', 'Marées'],
  departure: ['{{name}}, departure {{time}}', '{{name}}, départ {{time}}'],
  arrival: ['{{name}}, arrival {{time}}', '{{name}}, arrivée {{time}}'],
  departureEnd: ['Departure', 'Départ'],
  arrivalEnd: ['Arrival', 'Arrivée'],
  atThatTime: ['Tide then: {{height}}', 'Hauteur de marée alors : {{height}}'],
  above: [
    'Tide above {{level}} m (draught {{keel}} m + 0.5 m)',
    'Marée au-dessus de {{level}} m (tirant d’eau {{keel}} m + 0,5 m)',
  ],
  aboveAssumed: [
    'Tide above {{level}} m (draught not set, {{keel}} m assumed, + 0.5 m)',
    'Marée au-dessus de {{level}} m (tirant d’eau non saisi, {{keel}} m supposés, + 0,5 m)',
  ],
  draught: ['Draught', 'Tirant d’eau'],
  until: ['until {{to}}', 'jusqu’à {{to}}'],
  from: ['from {{from}}', 'à partir de {{from}}'],
  always: ['in all of these 24 hours', 'pendant toutes ces 24 heures'],
  never: ['not in these 24 hours', 'pas dans ces 24 heures'],
  unsure: ['not for certain in these 24 hours', 'rien de certain dans ces 24 heures'],
  tideless: [
    'Hardly any tide: count on the charted depth alone.',
    'Presque pas de marée\u00a0: ne comptez que sur la sonde de la carte.',
  ],
  addChart: [
    'Depth of water = tide + charted depth, or tide − drying height.',
    'Profondeur = hauteur de marée + sonde de la carte, ou hauteur de marée − sonde découvrante.',
  ],
  otherDatum: [
    'These heights are not above chart datum: don’t combine them with charted depths.',
    'Ces hauteurs ne partent pas du zéro des cartes\u00a0: ne les combinez pas avec les sondes.',
  ],
});

/** The refuges near the route. */
export const refugeTexts = defineTexts({
  title: ['Refuge Ports', 'Ports de repli'],
  leg: ['Leg {{n}}', 'Étape {{n}}'],
  searching: ['Looking for harbours near the way…', 'Recherche des ports près de la route…'],
  none: [
    'No refuge is known near this route. There may be some: check the chart and a pilot book.',
    'Aucun port de repli connu près de cette route. Il peut y en avoir\u00a0: consultez la carte et les instructions nautiques.',
  ],
  more: [
    'There may be others. Check on the chart whether they are sheltered in this wind and deep enough.',
    'Il peut y en avoir d’autres. Vérifiez sur la carte s’ils sont abrités de ce vent et assez profonds.',
  ],
  asking: [
    'OpenStreetMap: {{known}} of {{squares}} stretches of coast known so far…',
    'Secteurs de côte connus d’OpenStreetMap pour l’instant : {{known}} sur {{squares}}…',
  ],
  lacking: [
    'OpenStreetMap’s harbours are known for {{known}} of {{squares}} stretches of coast. {{reason}}',
    'Secteurs de côte dont les ports d’OpenStreetMap sont connus : {{known}} sur {{squares}}. {{reason}}',
  ],
  approximate: ['approximate position', 'position approximative'],
  show: ['Show {{name}} on the chart', 'Montrer {{name}} sur la carte'],
  name: ['Name', 'Nom'],
  type: ['Type', 'Type'],
  distance: ['Dist.', 'Dist.'],
  bearing: ['Brg.', 'Relèv.'],
  fromRoute: ['from the route', 'depuis la route'],
  turnoff: ['Leaving the route at', 'En quittant la route à'],
  position: ['Position', 'Position'],
});

/** The checklist: its categories and items. */
export const checklistTexts = defineTexts({
  title: ['Pre-departure Checklist', 'Liste de vérification avant départ'],
  duration: {
    one: ['~{{hours}}h ({{days}} days) passage', 'Traversée de ~{{hours}} h ({{days}} jour)'],
    other: ['~{{hours}}h ({{days}} days) passage', 'Traversée de ~{{hours}} h ({{days}} jours)'],
  },
  startAnew: ['Clear the ticks', 'Effacer les coches'],
  cleared: ['Ticks of the checklist cleared', 'Coches de la liste effacées'],
  tickedOn: ['ticked {{day}}', 'coché {{day}}'],
  safety: ['Safety', 'Sécurité'],
  navigation: ['Navigation', 'Navigation'],
  weather: ['Weather', 'Météo'],
  fuel: ['Fuel', 'Carburant'],
  provisions: ['Provisions', 'Vivres'],
  electrical: ['Electrical', 'Électricité'],
  communication: ['Communication', 'Communication'],
  medical: ['Medical', 'Médical'],
  lifeJackets: ['Life jackets / harnesses checked', 'Gilets / harnais vérifiés'],
  epirb: ['EPIRB registered and tested', 'Balise EPIRB enregistrée et testée'],
  flares: ['Flares in date', 'Fusées non périmées'],
  mobGear: [
    'MOB gear ready (horseshoe, light, dan buoy)',
    'Matériel d’homme à la mer prêt (bouée, feu, perche IOR)',
  ],
  fireExtinguisher: ['Fire extinguisher checked', 'Extincteurs vérifiés'],
  chartsUpdated: ['Charts and publications up to date', 'Cartes et ouvrages à jour'],
  gpsCheck: ['GPS operational', 'GPS opérationnel'],
  compassCheck: ['Compass deviation checked', 'Déviation du compas vérifiée'],
  navLights: ['Navigation lights tested', 'Feux de navigation testés'],
  gribDownloaded: ['Latest GRIB file downloaded', 'Dernier fichier GRIB téléchargé'],
  barometerCheck: ['Barometer calibrated and noted', 'Baromètre étalonné et relevé'],
  fuelLevel: ['Fuel level sufficient', 'Niveau de carburant suffisant'],
  water: ['Fresh water sufficient', 'Eau douce suffisante'],
  food: ['Food provisions stocked', 'Vivres embarqués'],
  cookingFuel: ['Cooking fuel checked', 'Gaz de cuisine vérifié'],
  batteries: ['Batteries charged', 'Batteries chargées'],
  solarPanels: ['Solar / charging system checked', 'Panneaux solaires / charge vérifiés'],
  vhfCheck: [
    'VHF radio tested (DSC test call or a working channel, not 16)',
    'VHF essayée (appel d’essai ASN ou canal de travail, pas le 16)',
  ],
  emergencyContacts: ['Emergency contacts filed', 'Contacts d’urgence déposés'],
  floatPlan: ['Float plan filed with shore contact', 'Plan de navigation remis à un contact à terre'],
  firstAid: ['First aid kit stocked', 'Pharmacie de bord complète'],
  prescriptions: ['Prescriptions onboard', 'Traitements personnels à bord'],
  seasickness: ['Seasickness medication available', 'Médicaments contre le mal de mer à bord'],
  keelDepth: ['Keel depth verified', 'Tirant d’eau vérifié'],
  fuelDetail: [
    '~{{litres}}L ({{hours}}h × {{rate}}L/h + 20%)',
    '~{{litres}} L ({{hours}} h × {{rate}} L/h + 20 %)',
  ],
  waterDetail: ['~{{litres}}L/pers ({{days}}d × 4L)', '~{{litres}} L/pers. ({{days}} j × 4 L)'],
  keelDetail: ['{{keel}}m', '{{keel}} m'],
  keelUnset: ['draught not set, {{keel}} m assumed', 'tirant d’eau non saisi, {{keel}} m supposés'],
});

/** What only the printed briefing says. */
export const printedTexts = defineTexts({
  runningHead: ['Brivanta · {{route}} · departure {{time}}', 'Brivanta · {{route}} · départ {{time}}'],
  forecastOf: [
    'Forecast of {{time}}, {{age}} old when printed',
    'Prévision du {{time}}, vieille de {{age}} à l’impression',
  ],
  noForecast: ['No forecast', 'Sans prévision'],
  fromThen: ['from {{time}} on', 'à partir du {{time}}'],
  tideUnknown: ['Not known when printed', 'Inconnue à l’impression'],
  refugesUnknown: [
    'Still being looked for when printed: check the chart and a pilot book.',
    'Recherche inachevée à l’impression\u00a0: consultez la carte et les instructions nautiques.',
  ],
  paper: [
    'This printout does not update itself: when there is a newer forecast, print it again.',
    'Cette impression ne se met pas à jour\u00a0: avec une prévision plus récente, imprimez à nouveau.',
  ],
  generated: ['Generated by Brivanta, {{time}}', 'Généré par Brivanta, {{time}}'],
});
