import type { countries } from '../../content/countries/en';
import { longTexts } from '../core/kit/LongText';

export const guideTexts = longTexts(
  async () => (await import('../../content/countries/en')).countries,
  async () => (await import('../../content/countries/fr')).countries,
);

export type Guide = typeof countries;
