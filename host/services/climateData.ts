import { mkdir, readFile } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { Fault, wordsOf } from '../../common/fault';
import type { ServiceMessage } from '../../common/servicesRegistry';
import { fileResponse } from '../fileResponse';
import { type BridgeOf, bridgeEvent, bridgeMethod, type Host, type LocalService } from '../localService';
import {
  type HttpResponse,
  json,
  type LoopbackServer,
  plainText,
  type Routes,
  startLoopbackServer,
} from '../loopbackServer';
import { isPortTaken } from '../ports';
import { type Refresher, refresher } from '../refresher';
import { type Opened, type ServiceStatus, Supervisor } from '../supervisor';
import { type ClimateFiles, climateFiles, HEATWAVES, INDICES } from './climate/climateFiles';
import { Unreachable } from './climate/climateServer';
import { syncClimateData } from './climate/syncClimateData';
import { syncHeatwaves } from './climate/syncHeatwaves';

/** Candidates for the server's port. The first free one is used. */
const PORTS = [8051, 8052, 8053, 8054, 8055];
const NO_CACHE = 'no-cache, no-store, must-revalidate';

/** Keeps seasonal forecasts, marine heatwaves and climate indices on board, and serves them to the page. */
export const service = ({ environment, outsideServices }: Host) => {
  const climate = new ClimateDataManager({
    ports: environment.portFor(8051) ? PORTS : [0], // 0 is any free port
    pageOrigin: environment.pageOrigin,
    heatwavesUrl: outsideServices.marineHeatwaves.url,
    url: (process.env.BRIVANTA_CLIMATE_REMOTE_BASE || outsideServices.climateData.url).replace(/\/+$/, ''),
    folder: join(environment.userDataFolder, 'climate-data'),
    installedFolder: environment.pageFolder,
  });
  return {
    order: 130,
    lifecycle: climate,
    panelEntry: {
      id: 'climate-data',
      label: ['Climate data', 'Données climatiques'],
      kind: 'host',
      ports: PORTS,
      description: [
        'SEAS5 + MHW + climate indices, synced from the configured remote base',
        'SEAS5, vagues de chaleur marines et indices climatiques, depuis l’adresse configurée',
      ],
      autoStart: true,
    },
    bridge: {
      climateData: {
        getStatus: bridgeMethod('climate-data:status', () => climate.getStatus()),
        /** Null while the server doesn't listen. */
        getEndpoint: bridgeMethod('climate-data:getEndpoint', () => climate.getEndpoint()),
        refresh: bridgeMethod('climate-data:refresh', () => climate.refreshNow()),
        readJson: bridgeMethod('climate-data:readJson', (path: string) => climate.readJson(path)),
        onStatusChanged: bridgeEvent<ClimateDataStatus>('climate-data:statusChanged', (emit) =>
          climate.onStatusChange(emit),
        ),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}

export interface ClimateDataStatus extends ServiceStatus {
  /** The newest seasonal forecast on board, as "2026-05". */
  seasonalIssue: string | null;
  seasonalUpdatedAt: string | null;
  /** The day that the heatwaves on board were observed. */
  mhwDate: string | null;
  mhwUpdatedAt: string | null;
  endpoint?: string;
  port: number | null;
}

interface ClimateDataOptions {
  ports: readonly number[];
  pageOrigin: string;
  /** The address of the published data; empty if none is configured. */
  url: string;
  /** The address of NOAA's own heatwave files. */
  heatwavesUrl?: string;
  folder: string;
  installedFolder: string;
}

export class ClimateDataManager extends Supervisor<ClimateDataStatus> {
  private readonly options: ClimateDataOptions;
  private readonly files: ClimateFiles;
  private server: LoopbackServer | null = null;
  private refresher: Refresher | null = null;

  constructor(options: ClimateDataOptions) {
    super('climate-data', {
      state: 'idle',
      message: ['Climate data idle', 'Données climatiques en attente'],
      seasonalIssue: null,
      seasonalUpdatedAt: null,
      mhwDate: null,
      mhwUpdatedAt: null,
      port: null,
    });
    this.options = options;
    this.files = climateFiles(options.folder, options.installedFolder);
  }

  getEndpoint(): string | null {
    return this.server && `http://127.0.0.1:${this.server.port}`;
  }

  /** Synchronises now. Resolves with the new status. */
  async refreshNow(): Promise<ClimateDataStatus> {
    await this.refresher?.refresh();
    return this.getStatus();
  }

  /** The content of a file; null when it isn't on board. */
  async readJson(path: string): Promise<string | null> {
    const file = await this.files.find(path.replace(/^\/+/, ''));
    return file && readFile(file, 'utf8').catch(() => null);
  }

  protected override stoppedMessage(): ServiceMessage {
    return ['Climate data stopped', 'Données climatiques arrêtées'];
  }

  /** Merges the new status into the current one. */
  protected override setStatus(status: ServiceStatus & Partial<ClimateDataStatus>) {
    const next = { ...this.getStatus(), ...status };
    super.setStatus(status.state === 'stopped' ? { ...next, state: 'idle', port: null } : next);
  }

  protected override async open(): Promise<Opened<ClimateDataStatus>> {
    await mkdir(this.options.folder, { recursive: true });
    const server = await this.listen();
    const refreshing = refresher((signal) => this.sync(signal));
    this.server = server;
    this.refresher = refreshing;
    return {
      ...this.getStatus(),
      state: 'ready',
      message: [
        `Climate data server on port ${server.port}`,
        `Serveur de données climatiques sur le port ${server.port}`,
      ],
      endpoint: `http://127.0.0.1:${server.port}`,
      port: server.port,
      stop: async () => {
        this.server = null;
        await refreshing.stop();
        await server.close();
      },
    };
  }

  private async listen(): Promise<LoopbackServer> {
    const routes: Routes = {
      '/health': () => json({ status: 'ok', ...this.getStatus() }),
      '/': ({ path }) => this.answerFile(path.slice(1)),
    };
    const sharing = { origin: this.options.pageOrigin, methods: 'GET, OPTIONS', requestHeaders: '*' };
    for (const port of this.options.ports) {
      try {
        return await startLoopbackServer(port, routes, sharing);
      } catch (error) {
        if (!isPortTaken(error)) throw error;
      }
    }
    throw new Fault([
      'All candidate ports busy — climate data unavailable (renderer will use bundled fallback)',
      'Tous les ports possibles sont occupés : les données climatiques livrées avec le programme sont utilisées',
    ]);
  }

  private async answerFile(path: string): Promise<HttpResponse> {
    const file = await this.files.find(path);
    const response = file && (await fileResponse(dirname(file), basename(file), NO_CACHE));
    if (!response) return plainText(404, 'Not found');
    return { ...response, headers: { ...response.headers, 'Content-Type': 'application/json' } };
  }

  private async sync(signal: AbortSignal): Promise<void> {
    const { url, heatwavesUrl = '' } = this.options;
    const source = {
      files: this.files,
      signal,
      onDownload: (message: ServiceMessage) => this.setStatus({ state: 'updating', message }),
    };
    if (url || heatwavesUrl) {
      this.setStatus({
        state: 'checking',
        message: ['Checking for climate data updates...', 'Recherche de données plus récentes...'],
      });
    }
    const failureOf = (work: Promise<void>) =>
      work.then(
        () => null,
        (error: Error) => error,
      );
    const syncFailure = url ? await failureOf(syncClimateData({ ...source, url })) : null;
    // Runs after the sync of the published data, because it only converts heatwaves that are newer than the published ones.
    const heatwavesFailure = heatwavesUrl
      ? await failureOf(syncHeatwaves({ ...source, url: heatwavesUrl }))
      : null;
    if (signal.aborted) return;
    const manifest = await this.files.manifest();
    const heatwaves = await this.files.meta(HEATWAVES);
    const isOnBoard = Boolean(manifest ?? heatwaves ?? (await this.files.find(INDICES)));
    this.setStatus({
      ...statusAfterSync(url || heatwavesUrl, syncFailure ?? heatwavesFailure, isOnBoard),
      seasonalIssue: manifest?.latest ?? null,
      seasonalUpdatedAt: manifest?.updatedAt || null,
      mhwDate: heatwaves?.date ?? null,
      mhwUpdatedAt: heatwaves?.generatedAt ?? null,
    });
  }
}

/** A missing network isn't an error: the data on board are still served. */
function statusAfterSync(url: string, failure: Error | null, isOnBoard: boolean): ServiceStatus {
  const remark = isOnBoard ? 'those on board are kept' : 'there is none on board';
  const remarkInFrench = isOnBoard ? 'celles à bord sont conservées' : 'il n’y en a pas à bord';
  if (!url) {
    const message = [
      `No address to fetch climate data from, ${remark}`,
      `Aucune adresse pour les données climatiques, ${remarkInFrench}`,
    ] as const;
    return { state: 'ready', message };
  }
  if (!failure) return { state: 'ready', message: ['Climate data up to date', 'Données climatiques à jour'] };
  const [reason, reasonInFrench] = wordsOf(failure);
  if (!(failure instanceof Unreachable)) {
    const message = [
      `Climate data refresh failed: ${reason}`,
      `Échec de la mise à jour des données climatiques : ${reasonInFrench}`,
    ] as const;
    return { state: 'error', message };
  }
  const message = [
    `No newer climate data (${reason}), ${remark}`,
    `Pas de données climatiques plus récentes (${reasonInFrench}), ${remarkInFrench}`,
  ] as const;
  return { state: 'ready', message };
}
