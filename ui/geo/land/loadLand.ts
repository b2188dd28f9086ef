import type { LandMask } from './landMask';
import { adoptLand } from './landTest';
import { landMaskFromWorker } from './landWorkerClient';

let loading: Promise<void> | null = null;

async function loadMask(): Promise<LandMask> {
  if (import.meta.env.SSR) {
    // In Node, for tests and tools.
    const { buildLandMask } = await import('./landMask');
    const { loadLandRings } = await import('./landData');
    return buildLandMask(await loadLandRings());
  }
  return landMaskFromWorker();
}

/** Resolves when land tests can answer. After a failure the next call tries again. */
export function ensureLandLoaded(): Promise<void> {
  loading ??= loadMask().then(adoptLand, (failure: unknown) => {
    loading = null;
    throw failure;
  });
  return loading;
}
