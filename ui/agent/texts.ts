import { defineTexts } from '../core/i18n/texts';

/** Of the tab and the head over the chart, which are there from the start. */
export const agent = defineTexts({
  tab: ['Agent', 'Agent'],
  tabDesc: [
    'Ask about passages, destinations and formalities',
    'Questions sur les traversées, les destinations et les formalités',
  ],
  navigationAgent: ['Navigation Agent', 'Agent de navigation'],
  expandToSidebar: ['Expand to sidebar', 'Ouvrir dans le panneau latéral'],
});
