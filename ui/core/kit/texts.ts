import { defineTexts } from '../i18n/texts';

export const common = defineTexts({
  /** After a label. */
  colon: [':', '\u00a0:'],
  close: ['Close', 'Fermer'],
  fold: ['Fold', 'Replier'],
  unfold: ['Unfold', 'Déplier'],
  cancel: ['Cancel', 'Annuler'],
  tryAgain: ['Try again', 'Réessayer'],
  inDownloads: [
    'The file is in your downloads folder.',
    'Le fichier est dans votre dossier Téléchargements.',
  ],
});

export const files = defineTexts({
  notSaved: [
    '"{{name}}" was not saved. Is the disk full?',
    "« {{name}} » n'a pas été enregistré. Le disque est-il plein ?",
  ],
});

export const boundary = defineTexts({
  partFailed: ['This part failed', 'Cette partie a échoué'],
  fault: [
    'Something in the program failed: {{message}}. Check what you see before you rely on it.',
    'Une partie du programme a échoué : {{message}}. Vérifiez ce qui est affiché avant de vous y fier.',
  ],
  loading: ['Loading the text…', 'Chargement du texte…'],
  notLoaded: ['Its program file could not be loaded.', "Son fichier de programme n'a pas pu être chargé."],
});

export const printing = defineTexts({
  title: ['Print', 'Impression'],
  standsStill: [
    'This window stands still while the print dialog is open: no alarm sounds, and nothing is logged.',
    'Cette fenêtre est figée tant que la boîte d’impression est ouverte : aucune alarme ne sonne, et rien n’est noté au journal.',
  ],
  print: ['Print', 'Imprimer'],
});

export const undo = defineTexts({
  undo: ['Undo', 'Annuler'],
  undone: ['Undone: {{text}}', 'Annulé : {{text}}'],
  refused: ['Can’t be undone any more: {{text}}', 'Ne peut plus être annulé : {{text}}'],
});

export const calendar = defineTexts({
  previousMonth: ['Previous month', 'Mois précédent'],
  nextMonth: ['Next month', 'Mois suivant'],
  chooseMonth: ['Choose a month', 'Choisir un mois'],
  previousYear: ['Previous year', 'Année précédente'],
  nextYear: ['Next year', 'Année suivante'],
  chooseYear: ['Choose a year', 'Choisir une année'],
});

export const aiAnalysis = defineTexts({
  title: ['AI Analysis', 'Analyse IA'],
  explain: ['Explain', 'Expliquer'],
  again: ['Explain again', 'Expliquer à nouveau'],
  stop: ['Stop', 'Arrêter'],
  thinking: ['The language model is reading the figures...', 'Le modèle de langage lit les chiffres...'],
  failed: ['AI analysis unavailable', 'Analyse IA indisponible'],
  refused: [
    'The language model was less careful than the figures: its text is left out.',
    'Le modèle de langage était moins prudent que les chiffres : son texte est écarté.',
  ],
});

export const browser = defineTexts({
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
