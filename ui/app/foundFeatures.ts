import type { Feature } from '../core/feature';

/** Every folder beside this one that has a `feature.tsx` is a feature. */
const folders = import.meta.glob<{ feature: Feature }>('../*/feature.tsx');

export const foundFeatures: Feature[] = [];
/** Why features are missing. */
export const featureFaults: unknown[] = [];

/** Comes before anything that uses the features. One that fails is left out, and takes none of the others along. */
export async function findFeatures() {
  const loaded = await Promise.allSettled(Object.values(folders).map((load) => load()));
  for (const answer of loaded) {
    if (answer.status === 'fulfilled') foundFeatures.push(answer.value.feature);
    else featureFaults.push(answer.reason);
  }
}
