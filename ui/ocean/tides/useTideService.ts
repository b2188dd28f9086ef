import { useEffect, useState } from 'react';
import { isTideServiceReady, tideServiceStatus } from './tideService';

/** A service that starts after the page, or goes, is noticed within seconds. */
const LOOK_EVERY_MS = 5000;
/** One that is busy with a large grid misses questions; the first grid after a start can take half a minute. */
const MISSED_BEFORE_GONE = 3;
const MISSED_WHILE_RUNNING = 6;

export type TideServiceState = 'undecided' | 'starting' | 'online' | 'offline';

export function useTideService(): TideServiceState {
  const [state, setState] = useState<TideServiceState>('undecided');
  useEffect(() => {
    let isGone = false;
    let missed = 0;
    const look = async () => {
      missed = (await isTideServiceReady()) ? 0 : missed + 1;
      const status = missed > 0 ? await tideServiceStatus() : null;
      if (isGone) return;
      const isBusy = status === 'running' && missed < MISSED_WHILE_RUNNING;
      setState((known) => {
        if (missed === 0) return 'online';
        if (isBusy || (known === 'online' && missed < MISSED_BEFORE_GONE)) return known;
        return status === 'starting' ? 'starting' : 'offline';
      });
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
