/*
 * Holds the copilot's wording, each text as a pair with English first and French second. One table
 * words the panel around the advice, the other the findings that the rules produce. Placeholders
 * in double braces bear the same names in both languages of a pair, so one set of values fills
 * either. The English wording has a second reader: `anomalyReport` in `copilotTools.ts` looks up
 * each finding in English and hands it to the language model. A reworded English finding therefore
 * also changes what the model is told.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * Entries with `one` and `other` vary with `count`: 1 gives "1 instrument queried", 3 gives "3
 * instruments queried". In `advice`, units stand in the text, so values come as bare figures.
 * Where `{{from}}` follows a word directly, as in "30 kts{{from}}", its value must bring its own
 * leading space or be empty. Lower-case entries such as `trueWind` are fragments for use inside a
 * sentence; `and` joins two of them into "true wind, pressure" and can be nested for more. The 30
 * kts of `gale` and `galeAtRest` is fixed wording, so it must agree with the rule's limit in both
 * languages.
 */
export const copilot = defineTexts({
  title: ['Navigation Copilot', 'Copilote de navigation'],
  analyzeNow: ['Analyze', 'Analyser'],
  stop: ['Stop the analysis', 'Arrêter l’analyse'],
  waiting: ['Waiting for first analysis…', 'En attente de la première analyse…'],
  analyzing: ['Analyzing conditions…', 'Analyse des conditions…'],
  history: {
    one: ['+{{count}} previous', '+{{count}} précédent'],
    other: ['+{{count}} previous', '+{{count}} précédents'],
  },
  mcpTools: {
    one: ['{{count}} instrument queried', '{{count}} instrument interrogé'],
    other: ['{{count}} instruments queried', '{{count}} instruments interrogés'],
  },
  byModel: ['Language model', 'Modèle de langage'],
  mcp: [
    'Connected: the language model reads the instruments itself',
    'Connecté : le modèle de langage lit lui-même les instruments',
  ],
  noModel: [
    'No language model answers. The advice above comes from the program’s own rules.',
    'Aucun modèle de langage ne répond. Les conseils ci-dessus viennent des règles du programme.',
  ],
  cut: [
    'Part of the language model’s text is left out: no measurement supports it.',
    'Une partie du texte du modèle de langage est écartée : aucune mesure ne la confirme.',
  ],
});

/** Findings of the rules in `ruleBasedAdvice`. */
export const advice = defineTexts({
  nominal: ['Conditions nominal. Maintain current course.', 'Conditions normales. Gardez le cap.'],
  nominalAtRest: ['Conditions nominal.', 'Conditions normales.'],
  ahead: ['On your way: {{what}}', 'Sur votre route : {{what}}'],
  aheadUnknown: [
    'The instruments show nothing unusual, but the weather on your way is unknown: see the weather watch.',
    'Rien d’anormal aux instruments, mais la météo sur votre route est inconnue : voyez la veille météo.',
  ],
  alarmed: [
    'An alarm is on: see to it first. The instruments show nothing else unusual.',
    'Une alarme est en cours : occupez-vous-en d’abord. Rien d’autre d’anormal aux instruments.',
  ],
  shallow: [
    'Shallow water: {{depth}} m. The instruments show nothing else unusual.',
    'Peu d’eau : {{depth}} m. Rien d’autre d’anormal aux instruments.',
  ],
  unknown: [
    'Not measured: {{what}}. Nobody can say that all is well.',
    'Non mesuré : {{what}}. Rien ne permet de dire que tout va bien.',
  ],
  and: ['{{one}}, {{other}}', '{{one}}, {{other}}'],
  trueWind: ['true wind', 'vent réel'],
  pressure: ['pressure', 'pression'],
  position: ['position', 'position'],
  heading: ['heading', 'cap'],
  depth: ['depth', 'profondeur'],
  batteries: ['battery voltage', 'tension des batteries'],
  by: ['{{what}} ({{from}}: {{value}})', '{{what}} ({{from}} : {{value}})'],

  closeHauled: [
    'Strong wind close-hauled. Consider reefing. Bearing away a little eases the boat.',
    'Vent fort au près. Envisagez de prendre un ris. Abattre un peu soulage le bateau.',
  ],
  pressureDrop: [
    'Rapid pressure drop detected ({{difference}} hPa). Weather deterioration possible. Consider seeking shelter.',
    'Chute rapide de la pression ({{difference}} hPa). Le temps peut se dégrader. Envisagez de chercher un abri.',
  ],
  storm: [
    'Rapid pressure fall: {{rate}} hPa/hr — storm approaching',
    'Baisse rapide de la pression : {{rate}} hPa/h, une tempête approche',
  ],
  pressureFalling: ['Pressure falling: {{rate}} hPa/hr', 'Pression en baisse : {{rate}} hPa/h'],
  lowPressure: [
    'Low pressure ({{pressure}} hPa{{from}}). Monitor conditions closely.',
    'Basse pression ({{pressure}} hPa{{from}}). Surveillez le temps de près.',
  ],
  gale: [
    'Wind exceeds 30 kts{{from}}. Consider heaving to or seeking shelter.',
    'Le vent dépasse 30 kts{{from}}. Envisagez de prendre la cape ou de chercher un abri.',
  ],
  galeAtRest: [
    'Wind exceeds 30 kts{{from}}. Check the anchor or the lines.',
    'Le vent dépasse 30 kts{{from}}. Vérifiez l’ancre ou les amarres.',
  ],
  reef: [
    'Wind {{wind}} kts{{from}}. Consider reefing if not already done.',
    'Vent de {{wind}} kts{{from}}. Envisagez de prendre un ris si ce n’est pas fait.',
  ],
  calm: [
    'Light wind conditions. Consider motoring to maintain schedule.',
    'Vent faible. Envisagez le moteur pour tenir l’horaire.',
  ],
  slow: [
    'Speed {{speed}} kts vs {{expected}} kts expected. Consider sail trim or course adjustment.',
    'Vitesse de {{speed}} kts pour {{expected}} attendus. Revoyez le réglage des voiles ou le cap.',
  ],
  shift: [
    'Wind shifted {{shift}}° in {{minutes}} min — {{turn}}',
    'Le vent a tourné de {{shift}}° en {{minutes}} min, {{turn}}',
  ],
  veering: ['veering', 'vers la droite'],
  backing: ['backing', 'vers la gauche'],
  divergence: [
    'Heading/COG divergence: {{divergence}}° — strong current or leeway',
    'Écart entre cap et route fond : {{divergence}}°, fort courant ou dérive',
  ],
  shoaling: [
    'Depth shoaling: {{depth}}m (lost {{lost}}m)',
    'Le fond remonte : {{depth}} m ({{lost}} m de moins)',
  ],
  battery: [
    'Battery draining: {{name}} {{voltage}}V (dropped {{drop}}V)',
    'Batterie qui se vide : {{name}} {{voltage}} V ({{drop}} V de moins)',
  ],
  batteryEmpty: [
    'Battery nearly empty: {{name}} {{voltage}}V',
    'Batterie presque vide : {{name}} {{voltage}} V',
  ],
  chargeLow: ['Battery nearly empty: {{name}} {{charge}}%', 'Batterie presque vide : {{name}} {{charge}} %'],
  stale: [
    'Instrument data stale: last update {{minutes}} min ago',
    'Instruments muets : dernière mesure il y a {{minutes}} min',
  ],
  lost: ['No longer measured: {{what}}', 'N’est plus mesuré : {{what}}'],
});
