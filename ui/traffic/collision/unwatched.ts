import { create } from 'zustand';
import { haversineNm } from '../../../common/sphere';
import { useOverlays } from '../../core/session/overlays';
import { useBoat } from '../../core/session/useBoat';
import { useAnchorAlarm } from '../../safety/anchor/useAnchorAlarm';
import { SURELY_HEARD_NM } from '../ais/aisReception';
import { useAisVessels } from '../ais/useAisVessels';
import { OWN_MIN_KN } from './ownMinKn';

/**
 * Whether the sailor has closed the notice that the collision watch is off. It appears again after a restart of the program.
 */
const useNotice = create(() => ({ isDismissed: false }));
export const dismissNotice = () => useNotice.setState({ isDismissed: true });

/** Whether to show the notice that the collision watch is off: the boat must be under way with moving ships nearby. */
export function useUnwatched(): boolean {
  const isOff = useOverlays((s) => !s.showCPATCPA);
  const isDismissed = useNotice((s) => s.isDismissed);
  const isAnchored = useAnchorAlarm((s) => s.anchor !== null);
  const isUnderWay = useBoat((s) => !s.isSimulated && (s.speed ?? 0) >= OWN_MIN_KN);
  const isNeeded = isOff && !isDismissed && !isAnchored && isUnderWay;
  return useAisVessels(({ targets }) => {
    const { position } = useBoat.getState();
    if (!isNeeded || !position) return false;
    return targets.some(
      ({ lat, lng, liesStill }) =>
        !liesStill && haversineNm(position.lat, position.lng, lat, lng) <= SURELY_HEARD_NM,
    );
  });
}
