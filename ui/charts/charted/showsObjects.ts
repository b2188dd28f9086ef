import type { OverlaySettings } from '../../core/session/overlays';

/** Whether any layer draws objects from chart cells. Then water without a cell has to be marked: it would look free of dangers. */
export const showsObjects = (shown: OverlaySettings): boolean =>
  shown.showENC || shown.showBuoyage || shown.showWrecks || shown.showRegulation || shown.showPorts;
