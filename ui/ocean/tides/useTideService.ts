import { useEffect, useState } from 'react';
import { isTideServiceReady, tideServiceStatus } from './tideService';

const POLL_MS = 5000;
/** Number of failed polls in a row after which the server counts as offline. */
const MAX_MISSED = 3;
/**
 * The same limit while the host reports that the server is running. The server doesn't respond while it calculates a large
 * grid, and the first grid after its start can take half a minute.
 */
const MAX_MISSED_WHILE_RUNNING = 6;

/** "undecided" at the start, until it is known whether the server answers. */
export type TideServiceState = 'undecided' | 'starting' | 'online' | 'offline';

/** The state of the tide server, polled because it can start after the page, or end. */
export function useTideService(): TideServiceState {
  const [state, setState] = useState<TideServiceState>('undecided');
  useEffect(() => {
    let isUnmounted = false;
    let missedPolls = 0;
    const poll = async () => {
      missedPolls = (await isTideServiceReady()) ? 0 : missedPolls + 1;
      const status = missedPolls > 0 ? await tideServiceStatus() : null;
      if (isUnmounted) return;
      const isBusy = status === 'running' && missedPolls < MAX_MISSED_WHILE_RUNNING;
      setState((before) => {
        if (missedPolls === 0) return 'online';
        if (isBusy || (before === 'online' && missedPolls < MAX_MISSED)) return before;
        return status === 'starting' ? 'starting' : 'offline';
      });
    };
    void poll();
    const timer = setInterval(poll, POLL_MS);
    return () => {
      isUnmounted = true;
      clearInterval(timer);
    };
  }, []);
  return state;
}
