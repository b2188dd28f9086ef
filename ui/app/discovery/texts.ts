import { defineTexts } from '../../core/i18n/texts';

/** Texts of the button and the panel's head, which are loaded at the start. */
export const discovery = defineTexts({
  title: ['Discovery Assistant', 'Assistant Découverte'],
  tooltip: [
    'Discovery Assistant — learn features interactively',
    'Assistant Découverte — explorez les fonctionnalités',
  ],
});
