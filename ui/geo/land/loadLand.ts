import { adoptLand } from '../../../common/land/landTest';
import { landMaskFromWorker } from './landWorkerClient';

let loading: Promise<void> | null = null;

async function loadLand(): Promise<void> {
  if (import.meta.env.SSR) (await import('../../../common/land/readLand')).readLand();
  else adoptLand(await landMaskFromWorker());
}

/** Resolves when land tests can answer. After a failure the next call tries again. */
export function ensureLandLoaded(): Promise<void> {
  loading ??= loadLand().catch((failure: unknown) => {
    loading = null;
    throw failure;
  });
  return loading;
}
