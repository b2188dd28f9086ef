import { join } from 'node:path';
import type { AssetSyncStatus } from '../../common/assetSync';
import { messageOf } from '../../common/messageOf';
import { fileResponse } from '../fileResponse';
import { type BridgeOf, bridgeEvent, bridgeMethod, type Host, type LocalService } from '../localService';
import { type HttpResponse, type LoopbackServer, plainText, startLoopbackServer } from '../loopbackServer';
import { probePort } from '../ports';
import { type Refresher, refresher } from '../refresher';
import { syncAssets } from './assets/syncAssets';

const ASSET_SERVER_PORT = 8045;

/** Downloads published pictures and texts, and serves them to the page, so that it has them without a network too. */
export const service = ({ environment, outsideServices }: Host) => {
  const assets = new AssetSyncManager({
    port: environment.portFor(ASSET_SERVER_PORT),
    pageOrigin: environment.pageOrigin,
    url: process.env.BRIVANTA_ASSET_REMOTE_BASE || outsideServices.offlineAssets.url,
    folder: join(environment.userDataFolder, 'assets'),
    installedFolder: environment.pageFolder,
  });
  return {
    beforeWindow: true, // the page asks for the endpoint only once
    lifecycle: { start: () => assets.start(), stop: () => assets.stop() },
    bridge: {
      assetSync: {
        getStatus: bridgeMethod('asset-sync:status', () => assets.getStatus()),
        getEndpoint: bridgeMethod('asset-sync:getEndpoint', () => assets.getEndpoint()),
        refresh: bridgeMethod('asset-sync:refresh', () => assets.refreshNow()),
        onStatusChanged: bridgeEvent<AssetSyncStatus>('asset-sync:statusChanged', (emit) =>
          assets.onStatusChange(emit),
        ),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}

interface AssetSyncOptions {
  /** The server's port; 0 means any free one. */
  port: number;
  pageOrigin: string;
  url: string;
  /** For the synchronised files. */
  folder: string;
  /** The files that the program came with, served where no synchronised one replaces them. */
  installedFolder: string;
}

/** Synchronised files may be cached for 30 days. */
const CACHE_CONTROL = 'public, max-age=2592000, immutable';

export class AssetSyncManager {
  private readonly options: AssetSyncOptions;
  private readonly subscribers: ((status: AssetSyncStatus) => void)[] = [];
  private status: AssetSyncStatus = {
    phase: 'idle',
    message: ['Asset sync idle', 'Synchronisation en attente'],
    endpoint: null,
  };
  private server: LoopbackServer | null = null;
  private refresher: Refresher | null = null;

  constructor(options: AssetSyncOptions) {
    this.options = options;
  }

  async start(): Promise<void> {
    const { port, pageOrigin, url, folder } = this.options;
    try {
      this.server = await startLoopbackServer(
        port && (await probePort(port)) ? 0 : port, // any free port if the usual one is in use
        { '/': ({ path }) => this.answerFile(decodeURIComponent(path)) },
        { origin: pageOrigin, methods: 'GET, OPTIONS', requestHeaders: '*' },
      );
    } catch (error) {
      console.error('[asset-sync] HTTP server error:', messageOf(error));
    }
    this.updateStatus({ endpoint: this.getEndpoint() });
    this.refresher = refresher((signal) =>
      syncAssets({ url, folder, signal, updateStatus: (change) => this.updateStatus(change) }),
    );
  }

  async stop(): Promise<void> {
    await this.refresher?.stop();
    await this.server?.close();
    this.server = null;
  }

  getStatus(): AssetSyncStatus {
    return { ...this.status };
  }

  /** Null when the server couldn't start. */
  getEndpoint(): string | null {
    return this.server && `http://127.0.0.1:${this.server.port}`;
  }

  /** Synchronises now. Resolves with the new status. */
  async refreshNow(): Promise<AssetSyncStatus> {
    await this.refresher?.refresh();
    return this.getStatus();
  }

  onStatusChange(callback: (status: AssetSyncStatus) => void): void {
    this.subscribers.push(callback);
  }

  private updateStatus(change: Partial<AssetSyncStatus>): void {
    this.status = { ...this.status, ...change };
    for (const subscriber of this.subscribers) subscriber(this.getStatus());
  }

  /** Serves the synchronised file, else the one that the program came with. */
  private async answerFile(name: string): Promise<HttpResponse> {
    const { folder, installedFolder } = this.options;
    return (
      (await fileResponse(folder, name, CACHE_CONTROL)) ??
      (await fileResponse(installedFolder, name, 'no-cache')) ??
      plainText(404, 'Not found')
    );
  }
}
