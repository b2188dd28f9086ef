import { defineTexts } from '../../core/i18n/texts';

export const steepSea = defineTexts({
  severe: ['Severe rip risk', 'Clapot sévère'],
  moderate: ['Moderate rip', 'Clapot modéré'],
  wind: ['Wind', 'Vent'],
  current: ['Current', 'Courant'],
  opposition: ['Opposition', 'Opposition'],
});
