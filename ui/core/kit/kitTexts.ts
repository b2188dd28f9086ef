/*
 * Holds the kit's interface texts, in one table for each use, and passes each table to
 * `defineTexts`. A text is a pair with English first and French second, so swapping the two would
 * put a text under the wrong language. Names in double braces are placeholders for values: both
 * languages of a text carry the same ones, and renaming one means changing both and the code that
 * supplies the value.
 */
import { defineTexts } from '../i18n/texts';

/**
 * `pdfMade` needs `path`, the only way the reader learns from this message where the document was
 * saved.
 */
export const printing = defineTexts({
  title: ['Print', 'Impression'],
  standsStill: [
    'This window is frozen while the print dialog is open: no alarm sounds, and nothing is logged.',
    'Cette fenêtre est figée tant que la boîte d’impression est ouverte : aucune alarme ne sonne, et rien n’est noté au journal.',
  ],
  print: ['Print', 'Imprimer'],
  pdfMade: [
    'No program on this computer opens PDF files. The document is saved at {{path}}',
    'Aucun programme de cet ordinateur n’ouvre les PDF. Le document est enregistré dans {{path}}',
  ],
});

export const folded = defineTexts({
  showAll: ['Show all {{count}}', 'Tout afficher ({{count}})'],
  fold: ['Show fewer', 'Replier'],
});

export const calendar = defineTexts({
  previousMonth: ['Previous month', 'Mois précédent'],
  nextMonth: ['Next month', 'Mois suivant'],
  chooseMonth: ['Choose a month', 'Choisir un mois'],
  previousYear: ['Previous year', 'Année précédente'],
  nextYear: ['Next year', 'Année suivante'],
  chooseYear: ['Choose a year', 'Choisir une année'],
});

/**
 * `failed` and `refused` are separate outcomes: in the second a text was written, but is withheld
 * because it contradicts the figures.
 */
export const aiAnalysis = defineTexts({
  title: ['AI Analysis', 'Analyse IA'],
  explain: ['Explain', 'Expliquer'],
  again: ['Explain again', 'Expliquer à nouveau'],
  stop: ['Stop', 'Arrêter'],
  thinking: ['The language model is reading the figures...', 'Le modèle de langage lit les chiffres...'],
  failed: ['AI analysis unavailable', 'Analyse IA indisponible'],
  refused: [
    'The language model’s text contradicts the figures, so it is not shown.',
    'Le texte du modèle de langage contredit les chiffres : il est écarté.',
  ],
});

/**
 * `count` has a pair for each plural form, as in "1 entry" and "5 entries". Its placeholder is
 * `number`, not `count` as in `showAll`.
 */
export const browser = defineTexts({
  back: ['Back to the list', 'Retour à la liste'],
  all: ['All', 'Tous'],
  clear: ['Clear', 'Effacer'],
  order: ['Order', 'Ordre'],
  expandAll: ['Expand all', 'Tout déplier'],
  collapseAll: ['Collapse all', 'Tout replier'],
  count: {
    one: ['{{number}} entry', '{{number}} entrée'],
    other: ['{{number}} entries', '{{number}} entrées'],
  },
});

/**
 * `reading` already contains the percent sign, so `percent` must be the bare figure: 40 gives "40
 * %".
 */
export const conversation = defineTexts({
  messages: ['Conversation', 'Conversation'],
  send: ['Send', 'Envoyer'],
  stop: ['Stop the answer', 'Arrêter la réponse'],
  clear: ['Clear', 'Effacer'],
  thinking: ['The language model is thinking…', 'Le modèle de langage réfléchit…'],
  reading: ['The language model is reading, {{percent}} %…', 'Le modèle de langage lit, {{percent}} %…'],
  stopped: ['Stopped', 'Arrêté'],
  noModel: ['No language model answers', 'Aucun modèle de langage ne répond'],
  foundInstead: ['This is what was found on your question.', 'Voici ce qui a été trouvé sur votre question.'],
  nothingFound: [
    'Nothing on board matches your question. Try other words.',
    'Rien à bord ne correspond à votre question. Essayez d’autres mots.',
  ],
  checkIt: [
    'Written by a language model. Check it with the chart, the forecast and the authorities.',
    'Écrit par un modèle de langage. Vérifiez avec la carte, la prévision et les autorités.',
  ],
  brokeOff: ['This answer is incomplete', 'Cette réponse est incomplète'],
});
