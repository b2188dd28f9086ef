import { defineTexts } from '../core/i18n/texts';

/** Labels of the sidebar tab and the panel over the chart, loaded with the page. */
export const agent = defineTexts({
  tab: ['Agent', 'Agent'],
  tabDesc: [
    'Ask about passages, destinations and formalities',
    'Questions sur les traversées, les destinations et les formalités',
  ],
  navigationAgent: ['Navigation Agent', 'Agent de navigation'],
  expandToSidebar: ['Expand to sidebar', 'Ouvrir dans le panneau latéral'],
});
