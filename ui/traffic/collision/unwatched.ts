import { create } from 'zustand';
import { haversineNm } from '../../../common/sphere';
import { useOverlays } from '../../core/session/overlays';
import { useBoat } from '../../core/session/useBoat';
import { useAnchorAlarm } from '../../safety/anchor/useAnchorAlarm';
import { SURELY_HEARD_NM, useAisVessels } from '../ais/useAisVessels';

const UNDER_WAY_KN = 0.5;

/** The sailor knows that the collision watch is off, until the program starts anew. */
const useKnown = create(() => ({ isKnown: false }));
export const putAway = () => useKnown.setState({ isKnown: true });

/** Whether the boat is under way among ships, and nobody watches for collisions. */
export function useUnwatched(): boolean {
  const isOff = useOverlays((s) => !s.showCPATCPA);
  const isKnown = useKnown((s) => s.isKnown);
  const isAnchored = useAnchorAlarm((s) => s.anchor !== null);
  const isUnderWay = useBoat((s) => !s.isSimulated && (s.speed ?? 0) >= UNDER_WAY_KN);
  const isAsked = isOff && !isKnown && !isAnchored && isUnderWay;
  return useAisVessels(({ targets }) => {
    const { position } = useBoat.getState();
    if (!isAsked || !position) return false;
    return targets.some(
      ({ lat, lng, liesStill }) =>
        !liesStill && haversineNm(position.lat, position.lng, lat, lng) <= SURELY_HEARD_NM,
    );
  });
}
