import { useOverlays } from '../core/session/overlays';
import { useIsochroneRouting } from './useIsochroneRouting';

/** Whether the chart shows a routed passage. */
export function useIsRoutingDrawn() {
  const isWanted = useOverlays((s) => s.showIsochrone);
  const isThere = useIsochroneRouting((s) => s.lastResult !== null);
  return isWanted && isThere;
}
