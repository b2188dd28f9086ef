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

/** Why no source tells of ships; null while one does. */
export function lackOfShips(boat: Boat, feeds: Feeds): Lack | null {
  if (feeds.status === 'connected' || (boat.configured && boat.status === 'connected')) return null;
  if (boat.configured) return { text: ais.signalKLost, isFailure: true };
  if (feeds.status === 'off') return { text: ais.noSource, isFailure: false };
  return { text: ais.feedLost, values: { reason: feeds.error || '…' }, isFailure: feeds.status === 'error' };
}

/** Why nobody can say which ships are around; null while silence means that none is. */
export function lackOfAis(now: number): Text | null {
  const { heardAt } = useAisVessels.getState();
  if (lackOfShips(useSignalK.getState(), useAisFeeds.getState())) return collision.noShips;
  // A server without a receiver is connected, too.
  return heardAt !== null && Math.abs(now - heardAt) < HOUR_MS ? null : collision.nothingHeard;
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
