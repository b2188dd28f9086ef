import { useEffect, useState } from 'react';
import { isTideServiceReady, isTideServiceStarting } from './tideService';

/** A service that starts after the page, or goes, is noticed within seconds. */
const LOOK_EVERY_MS = 5000;
/** One that is busy with a large grid may miss a question. */
const MISSED_BEFORE_GONE = 3;

export type TideServiceState = 'undecided' | 'starting' | 'online' | 'offline';

export function useTideService(): TideServiceState {
  const [state, setState] = useState<TideServiceState>('undecided');
  useEffect(() => {
    let isGone = false;
    let missed = 0;
    const look = async () => {
      missed = (await isTideServiceReady()) ? 0 : missed + 1;
      const missing = missed > 0 && (await isTideServiceStarting()) ? 'starting' : 'offline';
      if (isGone) return;
      if (missed === 0) setState('online');
      else setState((known) => (known === 'online' && missed < MISSED_BEFORE_GONE ? known : missing));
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
