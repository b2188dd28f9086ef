import { create } from 'zustand';
import { connectSignalK, type SignalKClient, type StreamStatus } from './connectSignalK';
import { type BoatReadings, emptySignalKSnapshot, type InstrumentSnapshot } from './instrumentSnapshot';
import { getSignalKEndpoint } from './signalKEndpoint';
import { tellVesselNews } from './vesselNews';

export interface SignalKStore {
  /** Null without a boat. After a lost connection the last known values stay, no longer `connected`. */
  data: InstrumentSnapshot | null;
  status: StreamStatus;
  error: string | null;
  /** The sailor has named a server. */
  configured: boolean;
  /** Where the server takes commands. */
  httpUrl: string | null;
  reconnect(): void;
}

/** The boat's own instruments. */
export const useSignalK = create<SignalKStore>()(() => ({
  data: null,
  status: 'disconnected',
  error: null,
  configured: false,
  httpUrl: null,
  reconnect: () => connect(),
}));

const set = useSignalK.setState;

let endpoint = '';
let client: SignalKClient | null = null;

function connect() {
  client?.disconnect();
  client = null;
  if (!endpoint) {
    set({ data: null, status: 'disconnected', error: null, configured: false, httpUrl: null });
    return;
  }
  set({ configured: true });
  const httpUrl = () => client?.getHttpUrl() ?? null;
  client = connectSignalK(
    endpoint,
    (readings) => set(({ status }) => ({ data: snapshot(readings, status), httpUrl: httpUrl() })),
    (status, error = '') =>
      set(({ data }) => ({
        status,
        error: error || null,
        data: snapshot(data ?? emptySignalKSnapshot(), status),
        httpUrl: httpUrl(),
      })),
    tellVesselNews,
  );
}

const snapshot = (readings: BoatReadings, status: StreamStatus): InstrumentSnapshot => ({
  ...readings,
  connected: status === 'connected',
});

/** Connects to the server that the sailor has named, and reconnects when that changes. Returns the clean-up. */
export function openSignalK(): () => void {
  const follow = () => {
    const named = getSignalKEndpoint();
    if (named === endpoint) return;
    endpoint = named;
    set({ data: null });
    connect();
  };
  follow();
  addEventListener('signalk-endpoint-change', follow);
  addEventListener('storage', follow);
  return () => {
    removeEventListener('signalk-endpoint-change', follow);
    removeEventListener('storage', follow);
    endpoint = '';
    connect();
  };
}
