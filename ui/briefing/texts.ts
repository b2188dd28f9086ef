import { defineTexts } from '../core/i18n/texts';

/** Names of the tabs, which load at the start. */
export const tabs = defineTexts({
  briefing: ['Briefing', 'Briefing'],
});
