/** What the host offers to the page, as far as requests need it. A page on the web has none. */
export interface LlmServerStatus {
  state: 'stopped' | 'downloading' | 'starting' | 'running' | 'error';
  message: string;
  /** Percent, while downloading something of known size. */
  progress?: number;
}

interface DesktopBridge {
  isDesktop: boolean;
  getProxyPort?(): Promise<number>;
  llm?: {
    getStatus(): Promise<LlmServerStatus>;
    restart(): Promise<LlmServerStatus | null | undefined>;
    onStatusChanged(listener: (status: LlmServerStatus) => void): () => void;
  };
}

/** The host's bridge, or null on the web. */
export function desktopBridge(): DesktopBridge | null {
  const { desktopBridge: bridge } = globalThis as { desktopBridge?: DesktopBridge };
  return bridge?.isDesktop ? bridge : null;
}
