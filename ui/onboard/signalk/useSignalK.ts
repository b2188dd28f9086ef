import { create } from 'zustand';
import { degToRad } from '../../../common/angles';
import { loadOnce } from '../../core/loadOnce';
import { memoizeLast } from '../../core/memoizeLast';
import { connectSignalK, type SignalKClient, type StreamStatus } from './connectSignalK';
import { followEndpoint } from './followEndpoint';
import {
  type BoatReadings,
  emptySignalKSnapshot,
  type InstrumentSnapshot,
  type NavigationReadings,
} from './instrumentSnapshot';
import { getSignalKEndpoint } from './signalKEndpoint';
import { publishVesselMessage } from './vesselMessages';

export interface SignalKStore {
  /** The server's address from the settings; empty when there is none. */
  endpoint: string;
  /** Null without an `endpoint`. After a lost connection the last readings are kept, with `connected` set to false. */
  data: InstrumentSnapshot | null;
  status: StreamStatus;
  error: string | null;
  /** Whether there is a server to connect to. */
  configured: boolean;
  /** The server's address for commands. */
  httpUrl: string | null;
  reconnect(): void;
  /** Resolves when the newest readings are here. To save power, they otherwise come up to a second late. */
  catchUp(): Promise<void>;
}

/** The readings of the boat's own instruments. Views use `useInstruments`, which a demonstration can replace. */
export const useSignalK = create<SignalKStore>()((set, get) => {
  let client: SignalKClient | null = null;
  const httpUrl = () => client?.getHttpUrl() ?? null;

  function reconnect() {
    client?.disconnect();
    client = null;
    const { endpoint } = get();
    if (!endpoint) {
      set({ data: null, status: 'disconnected', error: null, configured: false, httpUrl: null });
      return;
    }
    set({ configured: true });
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
      publishVesselMessage,
    );
  }

  return {
    endpoint: '',
    data: null,
    status: 'disconnected',
    error: null,
    configured: false,
    httpUrl: null,
    reconnect,
    catchUp: async () => client?.catchUp(),
  };
});

/** The module `magneticField`. Loaded for the first position, because the chart needn't wait for it. */
let magneticField: typeof import('../../geo/magneticField') | null = null;
const loadMagneticField = loadOnce(async () => {
  magneticField = await import('../../geo/magneticField');
});

/** The variation by the magnetic model, in radians, for a latitude and longitude in tenths of a degree. */
const modelledVariation = memoizeLast(
  (model: NonNullable<typeof magneticField>, lat10: number, lng10: number) =>
    degToRad(model.computeMagneticField(lat10 / 10, lng10 / 10, Date.now()).declination),
);

/** Adds the magnetic variation of the boat's position, if she doesn't send it: many compasses are only magnetic. */
const withVariation = memoizeLast((navigation: NavigationReadings, model: typeof magneticField) => {
  const { position, magneticVariation } = navigation;
  if (!position || magneticVariation !== null) return navigation;
  if (!model) {
    loadMagneticField().catch(() => {}); // until it loads, the heading is shown as magnetic
    return navigation;
  }
  const [lat10, lng10] = [Math.round(position.latitude * 10), Math.round(position.longitude * 10)];
  return { ...navigation, magneticVariation: modelledVariation(model, lat10, lng10) };
});

const snapshot = (readings: BoatReadings, status: StreamStatus): InstrumentSnapshot => ({
  ...readings,
  navigation: withVariation(readings.navigation, magneticField),
  connected: status === 'connected',
});

function connectTo(endpoint: string) {
  if (endpoint === useSignalK.getState().endpoint) return;
  useSignalK.setState({ endpoint, data: null });
  useSignalK.getState().reconnect();
}

/** Connects to the server in the settings, and to another one when that setting changes. Returns the clean-up function. */
export const openSignalK = () => followEndpoint('signalk-endpoint-change', getSignalKEndpoint, connectTo);
