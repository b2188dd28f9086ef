import { defineTexts } from './texts';

/** Names of the weather's fields, shared by all features. */
export const weatherNames = defineTexts({
  wind: ['Wind', 'Vent'],
  gusts: ['Gusts', 'Rafales'],
  waves: ['Waves', 'Vagues'],
  swell: ['Swell', 'Houle'],
  current: ['Current', 'Courant'],
  currents: ['Currents', 'Courants'],
  pressure: ['Pressure', 'Pression'],
});
