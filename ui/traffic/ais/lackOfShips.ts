import { useMemo } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import type { Text, Values } from '../../core/i18n/texts';
import { useBoat } from '../../core/session/useBoat';
import { type SignalKStore, useSignalK } from '../../onboard/signalk/useSignalK';
import { ais, collision } from '../texts';
import { useAisFeeds } from './aisFeeds';
import { useAisVessels } from './useAisVessels';

interface Lack {
  text: Text;
  values?: Values;
  isFailure: boolean;
}

type Boat = Pick<SignalKStore, 'configured' | 'status'>;
type Feeds = Pick<ReturnType<typeof useAisFeeds.getState>, 'status' | 'error'>;

/** What keeps ships from the chart; null when nothing does. One source that works doesn't make up for one that is lost. */
export function lackOfShips(boat: Boat, feeds: Feeds): Lack | null {
  if (boat.configured && boat.status !== 'connected') return { text: ais.signalKLost, isFailure: true };
  if (feeds.status === 'error')
    return { text: ais.feedLost, values: { reason: feeds.error || '…' }, isFailure: true };
  if (boat.configured || feeds.status === 'connected') return null;
  if (feeds.status === 'off') return { text: ais.noSource, isFailure: false };
  return { text: ais.connecting, isFailure: false };
}

/** Why nobody can say which ships are around; null while silence means that none is. */
export function lackOfAis(now: number): Text | null {
  const { heardAt, ownHeardAt, silentSince } = useAisVessels.getState();
  const boat = useSignalK.getState();
  const isHeard = boat.configured && boat.status === 'connected';
  if (!isHeard && useAisFeeds.getState().status !== 'connected') return collision.noShips;
  if (silentSince !== null) return collision.fellSilent;
  // A server without a receiver is connected, too.
  const isRecent = (at: number | null) => at !== null && Math.abs(now - at) < HOUR_MS;
  if (isRecent(heardAt)) return null;
  return isRecent(ownHeardAt) ? collision.onlyOwnHeard : collision.nothingHeard;
}

export function useLackOfShips(): Lack | null {
  const isSimulated = useBoat((s) => s.isSimulated);
  const configured = useSignalK((s) => s.configured);
  const signalK = useSignalK((s) => s.status);
  const status = useAisFeeds((s) => s.status);
  const error = useAisFeeds((s) => s.error);
  return useMemo(
    () => (isSimulated ? null : lackOfShips({ configured, status: signalK }, { status, error })),
    [isSimulated, configured, signalK, status, error],
  );
}
