import { longTexts } from '../core/kit/LongText';

export const passageTexts = longTexts(
  async () => (await import('../../content/passages/en')).passages,
  async () => (await import('../../content/passages/fr')).passages,
);
