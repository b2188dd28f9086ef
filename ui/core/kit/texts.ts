import { defineTexts } from '../i18n/texts';

export const common = defineTexts({
  close: ['Close', 'Fermer'],
  fold: ['Fold', 'Replier'],
  unfold: ['Unfold', 'Déplier'],
  cancel: ['Cancel', 'Annuler'],
  tryAgain: ['Try again', 'Réessayer'],
});
