import type { DesktopBridge } from '../../../common/desktopBridge';

/**
 * The host's bridge, or null on the web. Its `isDesktop` says that this page stands in the program's own window: the
 * host answers, and the local services are on this computer. A browser that shows the same address has no bridge.
 */
export function desktopBridge(): DesktopBridge | null {
  const { desktopBridge: bridge } = globalThis as { desktopBridge?: DesktopBridge };
  return bridge?.isDesktop ? bridge : null;
}
