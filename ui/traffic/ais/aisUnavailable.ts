import { useMemo } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import type { Text, Values } from '../../core/i18n/texts';
import { useBoat } from '../../core/session/useBoat';
import { type SignalKStore, useSignalK } from '../../onboard/signalk/useSignalK';
import { ais, collision } from '../texts';
import { useAisFeeds } from './useAisFeeds';
import { useAisVessels } from './useAisVessels';

interface MissingShipsReason {
  text: Text;
  values?: Values;
  isFailure: boolean;
}

type ServerState = Pick<SignalKStore, 'configured' | 'status'>;
type FeedState = Pick<ReturnType<typeof useAisFeeds.getState>, 'status' | 'error'>;

/** Why the chart may lack ships; null if a source works and none is lost. */
function missingShipsReason(server: ServerState, feed: FeedState): MissingShipsReason | null {
  if (server.configured && server.status !== 'connected') return { text: ais.signalKLost, isFailure: true };
  if (feed.status === 'error')
    return { text: ais.feedLost, values: { reason: feed.error || '…' }, isFailure: true };
  if (server.configured || feed.status === 'connected') return null;
  if (feed.status === 'off') return { text: ais.noSource, isFailure: false };
  return { text: ais.connecting, isFailure: false };
}

/** Why the AIS layer may lack ships; null if a source works and none is lost, and during a demonstration. */
export function useMissingShipsReason(): MissingShipsReason | null {
  const isSimulated = useBoat((s) => s.isSimulated);
  const configured = useSignalK((s) => s.configured);
  const serverStatus = useSignalK((s) => s.status);
  const status = useAisFeeds((s) => s.status);
  const error = useAisFeeds((s) => s.error);
  return useMemo(
    () => (isSimulated ? null : missingShipsReason({ configured, status: serverStatus }, { status, error })),
    [isSimulated, configured, serverStatus, status, error],
  );
}

/**
 * Why AIS can't show the ships near the boat. Null if it works: then a chart without ships is an empty sea. Unlike
 * `useMissingShipsReason`, it also needs recent reports, as a proof that the receiver works.
 */
export function aisUnavailableReason(now: number): Text | null {
  const { heardAt, ownHeardAt, silentSince } = useAisVessels.getState();
  const server = useSignalK.getState();
  const isServerConnected = server.configured && server.status === 'connected';
  if (!isServerConnected && useAisFeeds.getState().status !== 'connected') return collision.noShips;
  if (silentSince !== null) return collision.fellSilent;
  // A connected server can lack an AIS receiver, so only recent reports prove that there is one.
  const isRecent = (timeMs: number | null) => timeMs !== null && Math.abs(now - timeMs) < HOUR_MS;
  if (isRecent(heardAt)) return null;
  return isRecent(ownHeardAt) ? collision.onlyOwnHeard : collision.nothingHeard;
}
