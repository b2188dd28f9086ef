import type { DesktopBridge } from '../../../common/desktopBridge';

export interface LlmServerStatus {
  state: 'stopped' | 'downloading' | 'starting' | 'running' | 'error';
  message: string;
  /** Percent, while downloading something of known size. */
  progress?: number;
}

/** Groups of services that not every host has. */
interface OptionalGroups {
  llm?: {
    getStatus(): Promise<LlmServerStatus>;
    restart(): Promise<LlmServerStatus | null | undefined>;
    onStatusChanged(listener: (status: LlmServerStatus) => void): () => void;
  };
}

/**
 * The host's bridge, or null on the web. Its `isDesktop` says that this page stands in the program's own window: the
 * host answers, and the local services are on this computer. A browser that shows the same address has no bridge.
 */
export function desktopBridge(): (DesktopBridge & OptionalGroups) | null {
  const { desktopBridge: bridge } = globalThis as { desktopBridge?: DesktopBridge };
  return bridge?.isDesktop ? bridge : null;
}
