import { messageOf } from '../common/messageOf';

const REFRESH_MS = 6 * 3_600_000;

export type Refresher = ReturnType<typeof refresher>;

/** Runs a synchronisation of published data now and every six hours, one at a time. `stop` aborts its signal. */
export function refresher(sync: (signal: AbortSignal) => Promise<void>) {
  const stopped = new AbortController();
  let running: Promise<void> | null = null;
  async function refresh(): Promise<void> {
    if (running || stopped.signal.aborted) return;
    running = sync(stopped.signal).catch((error) => {
      if (!stopped.signal.aborted) console.error('[services] Refresh failed:', messageOf(error));
    });
    await running;
    running = null;
  }
  const timer = setInterval(refresh, REFRESH_MS);
  void refresh();
  return {
    /** Starts a run now, and resolves when it has ended. Does nothing while another run is in progress. */
    refresh,
    async stop(): Promise<void> {
      clearInterval(timer);
      stopped.abort();
      await running;
    },
  };
}
