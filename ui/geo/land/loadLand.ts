import { adoptLand } from '../../../common/land/landTest';
import { TextError } from '../../core/i18n/textError';
import { loadOnce } from '../../core/loadOnce';
import { land } from '../texts';
import { landDataFromWorker } from './landWorkerClient';

async function load(): Promise<void> {
  if (import.meta.env.SSR) (await import('../../../common/land/readLand')).readLand();
  else adoptLand(await landDataFromWorker());
}

/** Loads the land data, once. When it resolves, land tests such as `isLand` work. */
export const ensureLandLoaded = loadOnce(() =>
  load().catch((error) => {
    console.error(error);
    throw new TextError(land.unchecked);
  }),
);
