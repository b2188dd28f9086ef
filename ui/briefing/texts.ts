import { defineTexts } from '../core/i18n/texts';

/** The name of both briefing tabs. It loads at the start. */
export const tabs = defineTexts({
  briefing: ['Briefing', 'Briefing'],
});
