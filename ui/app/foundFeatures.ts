import type { Feature } from '../core/feature';

/** Every folder in `ui/` that has a `feature.tsx` is a feature. */
const modules = import.meta.glob<{ feature: Feature }>('../*/feature.tsx');

/** All features, once `findFeatures` has run. */
export const foundFeatures: Feature[] = [];
/** The errors of features that could not be loaded. */
export const featureFaults: unknown[] = [];

/** Loads all features. Must finish before `features.ts` is imported. A feature that fails is left out. */
export async function findFeatures() {
  const results = await Promise.allSettled(Object.values(modules).map((load) => load()));
  for (const result of results) {
    if (result.status === 'fulfilled') foundFeatures.push(result.value.feature);
    else featureFaults.push(result.reason);
  }
}
