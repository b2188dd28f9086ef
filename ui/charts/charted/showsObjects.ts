import type { OverlaySettings } from '../../core/session/overlays';

/**
 * Whether any layer draws objects from ENC cells. If so, water without a cell has to be hatched, since without marks it would
 * look free of dangers.
 */
export const showsObjects = (overlays: OverlaySettings): boolean =>
  overlays.showENC ||
  overlays.showBuoyage ||
  overlays.showWrecks ||
  overlays.showRegulation ||
  overlays.showPorts;
