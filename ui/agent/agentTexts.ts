import { defineTexts } from '../core/i18n/texts';

/** Labels in the sources that the agent finds for a question. */
export const knowledge = defineTexts({
  fact: ['{{label}}: {{value}}', '{{label}} : {{value}}'],
  inSeason: ['{{month}} is in the season.', 'En {{month}}, c’est la saison.'],
  offSeason: ['{{month}} is outside the usual season.', 'En {{month}}, c’est hors de la saison habituelle.'],
  documents: ['Papers usually asked for', 'Papiers demandés en général'],
  everywhere: ['In every country', 'Dans tous les pays'],
  noHarbour: ['The program knows no harbour there', 'Le programme n’y connaît aucun port'],
  tideOnPage: ['Its tides are on its page.', 'Ses marées sont sur sa fiche.'],
  noHarbourIn: ['The pilot guide has no harbour in {{place}}', 'Le guide n’a aucun port à {{place}}'],
  nearestHarbours: ['The nearest ones follow.', 'Voici les plus proches.'],
  unknownPlace: ['The program doesn’t know “{{place}}”', 'Le programme ne connaît pas « {{place}} »'],
  harboursHere: [
    'The harbours that follow are near the boat, or the middle of the chart.',
    'Les ports qui suivent sont près du bateau, ou du centre de la carte.',
  ],
  program: ['How the program works', 'Comment marche le programme'],
  askManual: [
    'Press the question mark in the top bar and ask there. The assistant answers from the manual, and shows where things are.',
    'Appuyez sur le point d’interrogation dans la barre du haut et posez votre question. L’assistant répond d’après le mode d’emploi, et montre où se trouve chaque chose.',
  ],
  inDanger: ['In danger, call for help first', 'En danger, appelez d’abord les secours'],
  nothingElse: [
    'Nothing else on board matches your question. Try other words.',
    'Rien d’autre à bord ne correspond à votre question. Essayez d’autres mots.',
  ],
  noHarbourMeans: [
    'That says nothing about the coast: look at the chart and in a pilot book.',
    'Cela ne dit rien de la côte : consultez la carte et les instructions nautiques.',
  ],
});

/** How far away a harbour is, by water. */
export const distanceTexts = defineTexts({
  route: ['{{nm}} NM off your route', 'à {{nm}} NM de votre route'],
  boat: ['{{nm}} NM from the boat', 'à {{nm}} NM du bateau'],
  chart: ['{{nm}} NM from the middle of the chart', 'à {{nm}} NM du centre de la carte'],
  place: ['{{nm}} NM from {{place}}', 'à {{nm}} NM de {{place}}'],
});

/** Example questions of an empty conversation. Each finds a source, so it is answered without a language model too. */
export const routeStarters = defineTexts({
  canaries: [
    'Best route from Canaries to Caribbean in November?',
    'Meilleure route des Canaries aux Caraïbes en novembre ?',
  ],
  europe: ['How to sail from Europe to Mediterranean?', 'Comment aller d’Europe en Méditerranée ?'],
  tradeWind: ['Trade wind route from Portugal to Brazil?', 'Route des alizés du Portugal au Brésil ?'],
  pacific: [
    'Pacific crossing from California to Hawaii?',
    'Traversée du Pacifique de la Californie à Hawaï ?',
  ],
  indian: ['Best season for Indian Ocean crossing?', 'Meilleure saison pour traverser l’océan Indien ?'],
});

export const destinationStarters = defineTexts({
  destFormalities: [
    'What are the entry formalities for French Polynesia?',
    'Quelles sont les formalités d’entrée en Polynésie française ?',
  ],
  destSeason: ['Best season to sail to Greece?', 'Meilleure saison pour naviguer vers la Grèce ?'],
  destCaribbean: ['Recommended ports of entry in the Caribbean?', 'Quels ports d’entrée dans les Caraïbes ?'],
});

export const harbourStarters = defineTexts({
  seaSeekMalta: ['Which harbours are there in Malta and Gozo?', 'Quels ports à Malte et à Gozo ?'],
  seaSeekCorse: [
    'Ports and anchorages on the west coast of Corsica?',
    'Ports et mouillages de la côte ouest de la Corse ?',
  ],
  seaSeekCyclades: ['Which ports are there in the Cyclades?', 'Quels ports dans les Cyclades ?'],
  seaSeekAntilles: ['Where to anchor in Guadeloupe?', 'Où mouiller en Guadeloupe ?'],
});

/** Shown only if the places from ActiveCaptain, a harbour guide that sailors write, are installed. */
export const communityStarters = defineTexts({
  acFuelSouthport: ['Marinas with diesel near Southport?', 'Marinas avec gazole près de Southport ?'],
  acAnchorageFL: [
    'Best anchorages in Florida with moorings?',
    'Meilleurs mouillages avec bouées en Floride ?',
  ],
  acAmenitiesChesapeake: [
    'Marinas with WiFi and laundry in Chesapeake Bay?',
    'Marinas avec WiFi et laverie en baie de Chesapeake ?',
  ],
  acBridgeICW: ['Bridge clearances on the ICW?', 'Hauteur des ponts sur l’ICW ?'],
});

/** The chat with the agent. */
export const chat = defineTexts({
  welcome: ['You’re welcome. Fair winds!', 'De rien. Bon vent !'],
  intro: [
    'Ask about sailing routes, destinations, anchorages, or entry formalities.',
    'Posez vos questions sur les routes, les destinations, les mouillages ou les formalités d’entrée.',
  ],
  verdictDiffers: [
    'The program’s verdict on your active route, leaving {{departure}}, differs from this text: {{verdict}}',
    'Le verdict du programme sur votre route active, départ {{departure}}, n’est pas celui de ce texte : {{verdict}}',
  ],
  asPlanned: [
    'For the planned departure, {{departure}}. To ask about another one, say when: "tomorrow", "at 18:00".',
    'Pour le départ prévu, {{departure}}. Pour un autre, dites quand : « demain », « à 18 h ».',
  ],
  sayWhen: [
    'It didn’t understand when you mean to leave. Say the day and the hour: "tomorrow at 18:00", "on Saturday morning".',
    'Il n’a pas compris quand vous voulez partir. Dites le jour et l’heure : « demain à 18 h », « samedi matin ».',
  ],
  onlyThisRoute: [
    'For this route only, not for other waters:',
    'Pour cette route seulement, pas pour d’autres eaux :',
  ],
  verdictOn: [
    'The program’s verdict on “{{route}}”, leaving {{departure}}',
    'Le verdict du programme sur « {{route}} », départ {{departure}}',
  ],
  verdictOnRest: [
    'The program’s verdict on the rest of “{{route}}”',
    'Le verdict du programme sur la suite de « {{route}} »',
  ],
  verdictOnRestLeaving: [
    'The program’s verdict on the rest of “{{route}}”, leaving {{departure}}',
    'Le verdict du programme sur la suite de « {{route}} », départ {{departure}}',
  ],
  sailsAlready: [
    'The boat is under way: this is for sailing on now. For a later departure, ask again from the harbour.',
    'Le bateau est en route : ceci vaut s’il continue maintenant. Pour un départ plus tard, reposez la question une fois au port.',
  ],
  leavesLater: [
    'The boat is under way, and can only be judged on sailing on now. For a departure from the next harbour, ask again there.',
    'Le bateau est en route : seule la suite, s’il continue maintenant, peut être jugée. Pour un départ du prochain port, reposez la question là-bas.',
  ],
  arrivesBefore: [
    'The boat is under way, and will have arrived by then. Ask again from the harbour.',
    'Le bateau est en route et sera arrivé d’ici là. Reposez la question une fois au port.',
  ],
  noVerdict: ['The program has no verdict on this', 'Le programme n’a pas de verdict là-dessus'],
  howToGetVerdict: [
    'It judges only the active route. Draw yours on the chart with its departure, then ask again.',
    'Il ne juge que la route active. Tracez la vôtre sur la carte, avec son départ, puis reposez la question.',
  ],
  onlyActiveRoute: [
    'It judges only the active route, “{{route}}”. If you mean that one, ask: “Can I leave tomorrow?” For another passage, draw its route first. To see the wind and sea of another place, press on the water there.',
    'Il ne juge que la route active, « {{route}} ». Si vous parlez de celle-ci, demandez : « Puis-je partir demain ? » Pour une autre traversée, tracez d’abord sa route. Pour voir le vent et la mer ailleurs, appuyez sur l’eau à cet endroit.',
  ],
  badWeatherAhead: ['The next bad weather on your route', 'Le prochain mauvais temps sur votre route'],
  warningAtBerth: ['Warning for where you lie', 'Alerte là où vous êtes'],
  onlyPassages: [
    'It judges passages, not a berth or an anchorage. Press on the water there to see the wind and sea to come. For a sheltered harbour, ask: “Where can I shelter?”',
    'Il juge des traversées, pas une place ni un mouillage. Appuyez sur l’eau à cet endroit pour voir le vent et la mer à venir. Pour un port abrité, demandez : « Où s’abriter ? »',
  ],
  boat: ['The boat', 'Le bateau'],
  startOfRoute: ['Start of your route', 'Début de votre route'],
  byWater: ['{{nm}} NM by water, {{hours}} at {{knots}} kts', '{{nm}} NM par mer, {{hours}} à {{knots}} kts'],
  noDistance: ['So it can’t tell the distance.', 'Il ne peut donc pas dire la distance.'],
  localTime: ['{{time}} local time', '{{time}} heure locale'],
  passageTimes: [
    '{{nm}} NM in {{hours}}, arrival {{arrival}}',
    '{{nm}} NM en {{hours}}, arrivée {{arrival}}',
  ],
  placeholder: ['Ask about routes… (Enter to send)', 'Votre question… (Entrée pour envoyer)'],
  routes: ['Routes', 'Routes'],
  destinations: ['Destinations', 'Destinations'],
  pilotGuide: ['Pilot guide', 'Guide des ports'],
  community: ['Community points', 'Points communautaires'],
  statCommunity: ['{{count}} community points', '{{count}} points communautaires'],
  statRoutes: ['{{count}} passages', '{{count}} traversées'],
  statVoyages: ['{{count}} voyages', '{{count}} grands voyages'],
  statCountries: ['{{count}} countries', '{{count}} pays'],
  statHarbours: ['{{count}} harbours', '{{count}} ports'],
});

/** Routes that a language model proposes. */
export const proposal = defineTexts({
  unnamed: ['Proposed route', 'Route proposée'],
  notComputed: [
    'Proposed by a language model, not computed',
    'Proposée par un modèle de langage, non calculée',
  ],
  length: [
    '{{nm}} NM round land · {{count}} stops',
    '{{nm}} NM en contournant les terres · {{count}} escales',
  ],
  checking: ['Plotting around land…', 'Tracé autour des terres…'],
  failed: ['The proposed route could not be checked', 'La route proposée n’a pas pu être vérifiée'],
  plot: ['Plot as route', 'Tracer comme route'],
  leftOut: ['Left out of the route', 'Écarté de la route'],
  nowhere: ['{{name}}: no usable position given', '{{name}} : aucune position utilisable'],
  inland: ['{{name}}: not near open water', '{{name}} : pas au bord de la mer'],
  noWay: ['{{name}}: no way by water leads there', '{{name}} : aucune route par mer n’y mène'],
  nothingLeft: [
    'Fewer than two stops can be sailed to: there is no route to plot.',
    'Moins de deux escales sont accessibles : il n’y a pas de route à tracer.',
  ],
});

/** The list of saved conversations. */
export const history = defineTexts({
  title: ['Conversations', 'Conversations'],
  none: ['No saved conversations.', 'Aucune conversation enregistrée.'],
  startNew: ['New conversation', 'Nouvelle conversation'],
  back: ['Back to the conversation', 'Retour à la conversation'],
  messages: {
    one: ['{{count}} message', '{{count}} message'],
    other: ['{{count}} messages', '{{count}} messages'],
  },
  remove: ['Delete "{{title}}"', 'Supprimer « {{title}} »'],
  deleted: ['"{{title}}" deleted', '« {{title}} » supprimée'],
});

export const model = defineTexts({
  none: ['No language model', 'Aucun modèle de langage'],
});

/** The analysis of the active route. */
export const analysis = defineTexts({
  title: ['AI Route Analysis', 'Analyse IA de la route'],
  explained: ['In words', 'En mots'],
  fetching: ['Fetching weather data…', 'Récupération météo…'],
  outdated: [
    'The analysis of {{time}} no longer holds: {{why}}.',
    'L’analyse du {{time}} n’est plus valable : {{why}}.',
  ],
  noLongerHolds: [
    'It no longer holds, so what it recommended is left out: {{why}}.',
    'Elle n’est plus valable, ses conseils sont donc écartés : {{why}}.',
  ],
  history: ['Analysis history', 'Historique des analyses'],
  back: ['Back to the history', 'Retour à l’historique'],
  waypoints: {
    one: ['{{count}} waypoint', '{{count}} waypoint'],
    other: ['{{count}} waypoints', '{{count}} waypoints'],
  },
  remove: ['Delete "{{title}}"', 'Supprimer « {{title}} »'],
  clearHistory: ['Clear all history', 'Effacer l’historique'],
  deleted: {
    one: ['{{count}} analysis deleted', '{{count}} analyse supprimée'],
    other: ['{{count}} analyses deleted', '{{count}} analyses supprimées'],
  },
});
