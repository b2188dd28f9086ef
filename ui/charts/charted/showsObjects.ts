import type { OverlaySettings } from '../../core/session/overlays';

/** Whether the map tells what chart cells know, so that empty water could read as clear. */
export const showsObjects = (shown: OverlaySettings): boolean =>
  shown.showENC || shown.showBuoyage || shown.showWrecks || shown.showRegulation || shown.showPorts;
