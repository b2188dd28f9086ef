import type { countries } from '../../content/countries/en';
import { longTexts } from '../core/kit/LongText';

/** Introductions and formalities of the countries, loaded in the chosen language when a page shows them. */
export const guideTexts = longTexts(
  async () => (await import('../../content/countries/en')).countries,
  async () => (await import('../../content/countries/fr')).countries,
);

export type Guide = typeof countries;
