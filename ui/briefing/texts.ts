import { defineTexts } from '../core/i18n/texts';

export const tabs = defineTexts({
  briefing: ['Briefing', 'Briefing'],
});
