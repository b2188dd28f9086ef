import { useEffect, useState } from 'react';
import { isLandReady } from '../../../common/land/landTest';
import { ensureLandLoaded } from './loadLand';

/** Loads the land, and tells when tests for it answer. */
export function useLandReady(): boolean {
  const [isReady, setReady] = useState(isLandReady);
  useEffect(() => {
    ensureLandLoaded().then(
      () => setReady(true),
      () => {}, // the coast layer tells the sailor
    );
  }, []);
  return isReady;
}
