import { useEffect, useState } from 'react';
import { isTideServiceReady } from './tideService';

/** A service that starts after the page, or goes, is noticed within seconds. */
const LOOK_EVERY_MS = 5000;

export type TideServiceState = 'undecided' | 'online' | 'offline';

export function useTideService(): TideServiceState {
  const [state, setState] = useState<TideServiceState>('undecided');
  useEffect(() => {
    let isGone = false;
    const look = async () => {
      const isReady = await isTideServiceReady();
      if (!isGone) setState(isReady ? 'online' : 'offline');
    };
    void look();
    const timer = setInterval(look, LOOK_EVERY_MS);
    return () => {
      isGone = true;
      clearInterval(timer);
    };
  }, []);
  return state;
}
