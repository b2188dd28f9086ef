import { defineTexts } from '../../core/i18n/texts';

/** Of the button and the panel's head, which are there from the start. */
export const discovery = defineTexts({
  title: ['Discovery Assistant', 'Assistant Découverte'],
  tooltip: [
    'Discovery Assistant — learn features interactively',
    'Assistant Découverte — explorez les fonctionnalités',
  ],
});
