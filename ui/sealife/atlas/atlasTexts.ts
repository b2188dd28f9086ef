/*
 * Supplies the wording of the species atlas in English and French, with the English text first in
 * every pair. Nothing is computed here. `resolveAtlasScope` turns three of these texts into the
 * labels of areas, and `fetchOccurrencesForScope` uses `wider` as the name of a box three times as
 * wide and high. Names in double braces are gaps that have to be filled with values. `SpeciesKind`
 * is imported as a type only, so loading the texts doesn't load the schemas in species.ts.
 */
import { defineTexts, type Text } from '../../core/i18n/texts';
import type { SpeciesKind } from './species';

/**
 * Some texts repeat numbers that are constants elsewhere, and no type check links the two. The 15
 * km in `ctxSeaSeekTip` is `ANCHORAGE_RADIUS_KM`, the 30 days in `aiHint` are `MAX_AGE_MS`, and
 * "almost nothing" in `escalationHint` means fewer than `MIN_SPECIES` species, which is 3. Change
 * them together. A gap must have the same name in both languages, or one of them would show it
 * unfilled: with m = 40, `filterDepthVal` reads "Depth ≤ 40 m". `obs` has separate forms for one
 * and for several, as in "1 record" and "5 records".
 */
export const atlas = defineTexts({
  title: ['Marine Atlas', 'Atlas marin'],
  showHelp: ['How to use', 'Mode d’emploi'],
  help: [
    'Choose an area: the list shows the animals that were recorded there, the most recorded first. Open one for its pictures, its months and its depths; its records then stand on the chart.',
    'Choisissez une zone : la liste montre les animaux qui y ont été recensés, les plus recensés d’abord. Ouvrez-en un pour ses photos, ses mois et ses profondeurs ; ses observations s’affichent alors sur la carte.',
  ],
  context: ['Area', 'Zone'],
  ctxVisible: ['Visible', 'Visible'],
  ctxVisibleTip: ['What the chart shows', 'Ce que montre la carte'],
  ctxRoute: ['Route', 'Route'],
  ctxRouteTip: ['Along the active route', 'Le long de la route active'],
  ctxRouteHint: ['Needs an active route', 'Demande une route active'],
  ctxDrawn: ['Zone', 'Zone'],
  ctxDrawnTip: ['The zone drawn for fishing', 'La zone dessinée pour la pêche'],
  ctxDrawnHint: [
    'Needs a zone, drawn in "Fishing Intelligence"',
    'Demande une zone, dessinée dans « Intelligence pêche »',
  ],
  ctxFao: ['FAO', 'FAO'],
  ctxFaoTip: ['The FAO fishing area at the chart’s middle', 'La zone de pêche FAO au centre de la carte'],
  ctxCountry: ['Country', 'Pays'],
  ctxCountryTip: ['The coast of the nearest country', 'La côte du pays le plus proche'],
  ctxSeaSeek: ['Anchorage', 'Mouillage'],
  ctxSeaSeekTip: [
    '15 km round the nearest place of the pilot guide',
    '15 km autour du lieu le plus proche du guide nautique',
  ],
  visibleArea: ['Visible area', 'Zone visible'],
  activeRoute: ['Active route', 'Route active'],
  drawnZone: ['Drawn zone', 'Zone dessinée'],
  escalated: ['expanded · {{scope}}', 'élargi · {{scope}}'],
  wider: ['wider', 'plus large'],
  escalationHint: [
    'Almost nothing was recorded in the area itself, so a larger one was searched.',
    'Presque rien n’a été recensé dans la zone même : une plus grande a été cherchée.',
  ],
  searchPlaceholder: ['Name of a species', 'Nom d’une espèce'],
  all: ['All', 'Toutes'],
  filterSeason: ['In season', 'En saison'],
  filterSeasonTip: [
    'Hides those of the five fish in "Fishing Intelligence" that are out of season. The seasons of other species are unknown.',
    'Écarte les poissons d’« Intelligence pêche » hors saison. La saison des autres n’est pas connue.',
  ],
  filterDepth: ['Depth', 'Profondeur'],
  filterDepthVal: ['Depth ≤ {{m}} m', 'Profondeur ≤ {{m}} m'],
  filterDepthTip: [
    'Only what was recorded no deeper than twenty times your keel',
    'Seulement ce qui a été recensé à moins de vingt fois votre tirant d’eau',
  ],
  filterDepthHint: ['Needs the keel depth in the settings', 'Demande le tirant d’eau dans les réglages'],
  loading: ['Asking OBIS, which can take a while…', 'Recherche dans OBIS, cela peut prendre du temps…'],
  empty: [
    'No matching species recorded here. Perhaps nobody has looked: it does not mean that the sea is empty.',
    'Aucune espèce correspondante recensée ici. Peut-être que personne n’a cherché : cela ne veut pas dire que la mer est vide.',
  ],
  selectContext: [
    'There is no such area here. Choose another one.',
    'Il n’y a pas de telle zone ici. Choisissez-en une autre.',
  ],
  attribution: [
    'OBIS, WoRMS, iNaturalist. Records show where people have looked, not where animals are abundant.',
    'OBIS, WoRMS, iNaturalist. Les observations montrent où l’on a regardé, pas où les animaux abondent.',
  ],
  obs: { one: ['{{n}} record', '{{n}} observation'], other: ['{{n}} records', '{{n}} observations'] },
  ofDay: ['As of {{day}}', 'Au {{day}}'],
  back: ['Back to the list', 'Retour à la liste'],
  noPhotos: [
    'No freely licensed picture from this area.',
    'Pas de photo sous licence libre pour cette zone.',
  ],
  photosAway: ['The pictures didn’t load.', 'Les photos n’ont pas pu être chargées.'],
  photosLoading: ['Looking for pictures…', 'Recherche de photos…'],
  observations: ['Records here', 'Observations ici'],
  depthRange: ['Recorded depths', 'Profondeurs recensées'],
  seasonality: ['Months of the records ({{count}})', 'Mois des observations ({{count}})'],
  sources: ['More about it', 'En savoir plus'],
  aiSection: ['AI enrichment', 'Enrichissement IA'],
  aiWarning: [
    'Written by a language model. Don’t eat a fish because of it, and ask the authorities for the rules.',
    'Écrit par un modèle de langage. Ne mangez pas un poisson à cause de ce texte, et demandez les règles aux autorités.',
  ],
  aiHint: [
    'Fishing, cuisine, identification and rules in short. Cached locally for 30 days.',
    'Pêche, cuisine, identification et règles en bref. Conservé ici 30 jours.',
  ],
  aiLoading: ['Thinking…', 'Réflexion…'],
  aiGenerate: ['Generate', 'Générer'],
  aiRegenerate: ['Regenerate', 'Régénérer'],
  aiCancel: ['Cancel generation', 'Annuler la génération'],
  aiFailed: ['The language model didn’t answer.', 'Le modèle de langage n’a pas répondu.'],
});

/**
 * The `Record` type demands a label for each kind, so a kind added to `ATLAS_KIND_ORDER` fails the
 * type check until it is named here. The order of the filters comes from that array and not from
 * this object. `taxonGroup` decides which label an animal gets: the class "Mammalia" gives
 * `mammal`, while "Bivalvia" in the phylum Mollusca matches no pattern and ends in `other`.
 * Arthropods of a class without a pattern count as `crustacean`, so that label covers more than
 * true crustaceans.
 */
export const KIND_TEXTS: Readonly<Record<SpeciesKind, Text>> = {
  fish: ['Fish', 'Poissons'],
  mammal: ['Mammals', 'Mammifères'],
  cephalopod: ['Cephalopods', 'Céphalopodes'],
  crustacean: ['Crustaceans', 'Crustacés'],
  reptile: ['Reptiles', 'Reptiles'],
  other: ['Others', 'Autres'],
};
