import { defineTexts } from '../i18n/texts';

export const common = defineTexts({
  /** After a label. */
  colon: [':', '\u00a0:'],
  close: ['Close', 'Fermer'],
  fold: ['Fold', 'Replier'],
  unfold: ['Unfold', 'Déplier'],
  alarm: ['alarm', 'alarme'],
  cancel: ['Cancel', 'Annuler'],
  tryAgain: ['Try again', 'Réessayer'],
  switchOn: ['Switch on', 'Activer'],
  /** Below a field with a number in another unit. */
  otherUnit: ['Type a number in {{unit}}', 'Saisissez un nombre en {{unit}}'],
});

export const files = defineTexts({
  savedIn: ['"{{name}}" is saved in {{folder}}', '« {{name}} » est enregistré dans {{folder}}'],
  savedByBrowser: [
    'Your browser saves "{{name}}", usually in the downloads folder',
    'Votre navigateur enregistre « {{name}} », en général dans le dossier Téléchargements',
  ],
  notSaved: [
    '"{{name}}" was not saved. Is the disk full?',
    '« {{name}} » n’a pas été enregistré. Le disque est-il plein ?',
  ],
});

export const boundary = defineTexts({
  partFailed: ['This part failed', 'Cette partie a échoué'],
  fault: [
    'Something in the program failed: {{message}}. Check what you see before you rely on it.',
    'Une partie du programme a échoué : {{message}}. Vérifiez ce qui est affiché avant de vous y fier.',
  ],
  loading: ['Loading the text…', 'Chargement du texte…'],
  notLoaded: ['Its program file could not be loaded.', 'Son fichier de programme n’a pas pu être chargé.'],
});

export const undo = defineTexts({
  undo: ['Undo', 'Annuler'],
  undone: ['Undone: {{text}}', 'Annulé : {{text}}'],
  refused: ['Can’t be undone any more: {{text}}', 'Ne peut plus être annulé : {{text}}'],
});

export const help = defineTexts({
  show: ['What is this?', 'Qu’est-ce que c’est ?'],
  hide: ['Hide help', 'Masquer l’aide'],
});
