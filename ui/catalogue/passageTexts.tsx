import { longTexts } from '../core/kit/LongText';

/** The descriptions of passages and voyages, loaded in the chosen language when a page shows one. */
export const passageTexts = longTexts(
  async () => (await import('../../content/passages/en')).passages,
  async () => (await import('../../content/passages/fr')).passages,
);
