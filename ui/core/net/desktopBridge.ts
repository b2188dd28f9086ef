import type { DesktopBridge } from '../../../common/desktopBridge';

/**
 * The interface to the desktop program's host process; null in a plain browser, also if it shows the desktop program's
 * address. With a bridge, the local services run on this computer.
 */
export function desktopBridge(): DesktopBridge | null {
  const { desktopBridge: bridge } = globalThis as { desktopBridge?: DesktopBridge };
  return bridge?.isDesktop ? bridge : null;
}
