import { defineTexts } from '../../core/i18n/texts';

export const watches = defineTexts({
  tab: ['Crew', 'Équipage'],
  deleted: ['Watch schedule {{name}} deleted', 'Tableau de quarts {{name}} supprimé'],
});
