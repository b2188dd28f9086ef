/*
 * Holds the interface wording for choosing, editing, drawing and learning polars, grouped by where
 * it appears. Every wording is a pair, English first and French second, so swapping the two would
 * show the wrong language. Entries with `one` and `other` carry two such pairs, for a single thing
 * and for several. Names in double braces are filled in by the caller: `wantedPolar` looks up
 * `gapAt` with angle 40 and wind 12 for "40° in 12 kts", joins such places with commas and passes
 * them to `gapsAt` as `places`. A placeholder therefore needs the same name in both languages and
 * in the calling code.
 */
import { defineTexts } from '../../core/i18n/texts';

/** Texts of the polar selector and the panels that it opens. */
export const polarPanel = defineTexts({
  learnedActive: [
    'AI-learned polar active — using real performance data',
    'Polaire apprise active — performances réelles du bateau',
  ],
  findYours: [
    'A typical boat, not yours. Find yours in the ORC catalogue, import her file or edit the speeds.',
    'Un bateau type, pas le vôtre. Cherchez le vôtre dans le catalogue ORC, importez son fichier ou modifiez les vitesses.',
  ],
  stops: {
    one: [
      'One speed is 0 in wind in which she should sail: in such wind, routes use the engine.',
      'Une vitesse est à 0 par un vent où il devrait avancer : par ce vent, les routes passent au moteur.',
    ],
    other: [
      '{{count}} speeds are 0 in wind in which she should sail: in such wind, routes use the engine.',
      '{{count}} vitesses sont à 0 par un vent où il devrait avancer : par ce vent, les routes passent au moteur.',
    ],
  },
  own: ['{{name}}, corrected', '{{name}}, corrigée'],
  diagram: ['Polar diagram', 'Diagramme polaire'],
  diagramShort: ['Diagram', 'Diagramme'],
  customEdit: ['Edit selected polar', 'Modifier la polaire choisie'],
  customEditor: ['Custom Polar', 'Polaire personnalisée'],
  edit: ['Edit', 'Modifier'],
  orcCatalog: ['ORC Catalog', 'Catalogue ORC'],
  gaps: {
    one: ['A speed is missing in "{{name}}"', 'Il manque une vitesse dans « {{name}} »'],
    other: ['{{count}} speeds are missing in "{{name}}"', 'Il manque {{count}} vitesses dans « {{name}} »'],
  },
  gapsAt: [
    'Missing: {{places}}. They can be filled from the speeds around them.',
    'Manquent : {{places}}. On peut les compléter d’après les vitesses voisines.',
  ],
  gapAt: ['{{angle}}° in {{wind}} kts', '{{angle}}° par {{wind}} kts'],
  andMore: {
    one: ['{{count}} more', '{{count}} autre'],
    other: ['{{count}} more', '{{count}} autres'],
  },
  fill: ['Fill them', 'Compléter'],
});

/**
 * Wording of the table in which the sailor edits a polar. Labels for a cell, row, column or axis
 * take it as a value, so one entry serves the whole table: `speedAt` with angle 90 and wind 12
 * reads "Speed at 90° in 12 kts". The range 0-180° in `customHelp` is the one that `polarDoubt`
 * accepts, so the two must change together. `twice` suits a value found by `duplicateIn`: sorting
 * keeps both copies, but `hasWholeTable` rejects an axis such as 6, 8, 8. `noSpeeds` suits a table
 * of nothing but gaps and zeros, from which `withGapsFilled` can estimate nothing.
 */
export const polarEditor = defineTexts({
  customName: ['Boat name (e.g. My Oceanis 38)', 'Nom du bateau (ex. Mon Oceanis 38)'],
  specLoa: ['LOA', 'LHT'],
  specBeam: ['Beam', 'Bau'],
  specDraft: ['Draft', 'Tirant d’eau'],
  specDispl: ['Displ.', 'Dépl.'],
  specMain: ['Main', 'GV'],
  specGenoa: ['Genoa', 'Génois'],
  specSpi: ['Spi', 'Spi'],
  add: ['Add to {{axis}}', 'Ajouter à {{axis}}'],
  remove: ['Remove the last of {{axis}}', 'Retirer la dernière valeur de {{axis}}'],
  boatSpeed: ['Speed', 'Vitesse'],
  speedAt: ['Speed at {{angle}}° in {{wind}} kts', 'Vitesse à {{angle}}° par {{wind}} kts'],
  angleOf: ['Angle of row {{row}}', 'Angle de la ligne {{row}}'],
  windOf: ['Wind of column {{column}}', 'Vent de la colonne {{column}}'],
  customHelp: [
    'Enter boat speed (kts) for each TWA/TWS combination. TWA = angle to wind (0-180°), TWS = wind speed (kts).',
    'Saisissez la vitesse du bateau (kts) pour chaque combinaison TWA/TWS. TWA = angle au vent (0-180°), TWS = vitesse du vent (kts).',
  ],
  customSave: ['Save Polar', 'Enregistrer la polaire'],
  twice: [
    '{{value}} appears twice on the {{axis}} axis. Change or remove one of them.',
    '{{value}} figure deux fois sur l’axe {{axis}}. Modifiez ou retirez l’une des deux valeurs.',
  ],
  noSpeeds: ['There is no speed in the table yet.', 'Le tableau ne contient encore aucune vitesse.'],
});

/**
 * Wording around the drawn polar. None of these entries has a placeholder or a plural form, so
 * they need no values when they are looked up. `explainDisclaimer` belongs with the result of
 * `explain`: that text is generated from the numbers of the polar, and both languages tell the
 * sailor to check it against experience. The translations follow the sense and not the words, as
 * in "Wind speed" and "Force du vent", so a change of meaning in one language has to be carried
 * over to the other by hand.
 */
export const polarDiagram = defineTexts({
  wind: ['WIND', 'VENT'],
  beat: ['Upwind', 'Près'],
  run: ['Downwind', 'Portant'],
  highlighted: ['Wind speed', 'Force du vent'],
  diagramEmpty: ['Empty polar — no speed data to plot', 'Polaire vide — aucune vitesse à tracer'],
  explain: ['Explain this polar', 'Expliquer cette polaire'],
  explainDisclaimer: [
    'AI analysis of the polar numbers — verify against real-world experience.',
    'Analyse des chiffres de la polaire par un modèle de langage — à vérifier en mer.',
  ],
});

/** Texts for choosing a boat from the catalogue of ORC racing certificates. */
export const orcPicker = defineTexts({
  orcLoad: [
    'Load ORC boat database (3000 boats, 4 MB)',
    'Charger la base de bateaux ORC (3 000 bateaux, 4 Mo)',
  ],
  orcLoading: ['Loading ORC database…', 'Chargement de la base ORC…'],
  opening: ['Looking for the catalogue on this computer', 'Recherche du catalogue sur cet ordinateur'],
  failed: ['The ORC catalogue could not be loaded', 'Le catalogue ORC n’a pas pu être chargé'],
  orcSearch: ['Search boat type, builder, name…', 'Type de bateau, chantier, nom…'],
  racing: [
    'These boats are measured for racing: full crew, clean hull, spinnaker. Cruising you will be slower. There are no catamarans.',
    'Ces bateaux sont jaugés pour la course : équipage complet, carène propre, spi. En croisière, vous irez moins vite. Il n’y a pas de catamarans.',
  ],
  none: [
    'No boat matches. Try the type alone: "First 36".',
    'Aucun bateau ne correspond. Essayez le type seul : « First 36 ».',
  ],
  unreadable: ['Failed to parse polar for {{name}}', 'Polaire illisible pour {{name}}'],
  fetched: ['Fetched {{date}}', 'Chargé le {{date}}'],
  anew: ['Fetch anew', 'Recharger'],
});

/** Texts of the learned polar's panel. */
export const aiPolars = defineTexts({
  title: ['AI Polars', 'Polaires apprises'],
  noData: [
    'No learned data yet. Complete crossings with a polar selected to auto-calibrate your boat’s performance profile.',
    'Rien d’appris pour l’instant. Terminez des traversées avec une polaire choisie : le profil de votre bateau s’affinera.',
  ],
  reset: ['Reset learned polars', 'Réinitialiser la polaire apprise'],
  wasReset: ['Learned polar deleted', 'Polaire apprise supprimée'],
  use: ['Use for routing', 'Utiliser pour le routage'],
  crossings: ['Crossings', 'Traversées'],
  coverage: ['Coverage', 'Couverture'],
  confidence: ['Confidence', 'Confiance'],
  efficiency: ['Avg. efficiency vs theoretical', 'Rendement moyen par rapport à la théorie'],
  basedOn: ['Based on', 'D’après'],
  observations: ['Total observations', 'Observations au total'],
  grid: ['Performance grid (kts)', 'Vitesses observées (kts)'],
  none: ['No data', 'Aucune donnée'],
  low: ['1-2 obs', '1-2 obs'],
  medium: ['3-4 obs', '3-4 obs'],
  high: ['5+ obs', '5+ obs'],
  cell: [
    '{{count}} obs, avg {{speed}} kts, waves {{waves}} m',
    '{{count}} obs, moy. {{speed}} kts, vagues {{waves}} m',
  ],
  waves: ['Speed kept in waves', 'Vitesse gardée dans les vagues'],
  kept: ['Avg kept', 'Gardée en moy.'],
  period: ['Period:', 'Période :'],
  head: ['Head', 'Face'],
  beam: ['Beam', 'Travers'],
  follow: ['Follow', 'Arrière'],
  observed: ['{{count}} obs, {{percent}}% speed', '{{count}} obs, {{percent}} % de la vitesse'],
  byModel: ['Not observed yet: estimated {{percent}}%', 'Pas encore observé : estimé à {{percent}} %'],
});
