import { adoptLand } from '../../../common/land/landTest';
import { loadOnce } from '../../core/loadOnce';
import { landDataFromWorker } from './landWorkerClient';

/** Loads the land data, once. When it resolves, land tests such as `isLand` work. */
export const ensureLandLoaded = loadOnce(async (): Promise<void> => {
  if (import.meta.env.SSR) (await import('../../../common/land/readLand')).readLand();
  else adoptLand(await landDataFromWorker());
});
