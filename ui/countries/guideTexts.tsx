import { longTexts } from '../core/kit/LongText';

export const guideTexts = longTexts(
  async () => (await import('../../content/countries/en')).countries,
  async () => (await import('../../content/countries/fr')).countries,
);
