import { useOverlays } from '../core/session/overlays';
import { useIsochroneRouting } from './useIsochroneRouting';

/** There is a routed passage, and the sailor wants to see it. */
export function useIsRoutingDrawn() {
  const isWanted = useOverlays((s) => s.showIsochrone);
  const isThere = useIsochroneRouting((s) => s.lastResult !== null);
  return isWanted && isThere;
}
