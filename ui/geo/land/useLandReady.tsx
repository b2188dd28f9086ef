import { useEffect, useState } from 'react';
import { isLandReady } from '../../../common/land/landTest';
import { ensureLandLoaded } from './loadLand';

/** Loads the land data, and returns whether land tests work yet. */
export function useLandReady(): boolean {
  const [isReady, setReady] = useState(isLandReady);
  useEffect(() => {
    ensureLandLoaded().then(
      () => setReady(true),
      () => {}, // `CoastLayer` reports the failure
    );
  }, []);
  return isReady;
}
