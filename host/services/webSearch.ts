import { execFile } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { access, mkdir, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { promisify } from 'node:util';
import { Fault, type Words } from '../../common/fault';
import type { ServiceMessage } from '../../common/servicesRegistry';
import { logOutput, startProgram } from '../childProgram';
import { type BridgeOf, bridgeEvent, bridgeMethod, type Host, type LocalService } from '../localService';
import { openPort } from '../ports';
import { type Opened, type ServiceStatus, Supervisor } from '../supervisor';
import { COMPOSE_FILE, containerFiles, IMAGE, SECRET_FILE, secretLine } from './searxng/containerFiles';

const SEARXNG_PORT = 8888;
const CONTAINER_NAME = 'brivanta-searxng';

/** Web search for the AI assistants: runs the search engine SearXNG in a Docker container. */
export const service = ({ environment: { portFor, pagePort, pageOrigin, userDataFolder } }: Host) => {
  const port = portFor(SEARXNG_PORT);
  const searxng = new SearxngManager({
    port,
    name: port ? CONTAINER_NAME : `${CONTAINER_NAME}-${pagePort}`, // several instances need several names
    pageOrigin,
    folder: join(userDataFolder, 'searxng'),
  });
  return {
    order: 120,
    lifecycle: searxng,
    panelEntry: {
      id: 'searxng',
      label: ['SearXNG (Docker)', 'SearXNG (Docker)'],
      kind: 'docker',
      ports: [SEARXNG_PORT],
      description: [
        'Self-hosted metasearch for AI grounding',
        'Métarecherche locale qui fournit des sources à l’IA',
      ],
      autoStart: true,
    },
    bridge: {
      searxng: {
        getStatus: bridgeMethod('searxng:status', () => searxng.getStatus()),
        getEndpoint: bridgeMethod('searxng:getEndpoint', () => searxng.getEndpoint()),
        /** Downloads and starts the search engine. Called only when the sailor has read its size and agreed. */
        install: bridgeMethod('searxng:install', () => searxng.startByHand()),
        restart: bridgeMethod('searxng:restart', async () => {
          await searxng.restart();
          return searxng.getStatus();
        }),
        onStatusChanged: bridgeEvent<SearxngStatus>('searxng:statusChanged', (emit) =>
          searxng.onStatusChange(emit),
        ),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}

export interface SearxngStatus extends ServiceStatus {
  state: 'stopped' | 'no_docker' | 'starting' | 'running' | 'error';
  port?: number;
  /** The search engine isn't on this computer, but can be downloaded. */
  isOffered?: boolean;
}

interface SearxngOptions {
  /** The server's usual port; 0 means any free one. */
  port: number;
  /** Name of the container. */
  name: string;
  pageOrigin: string;
  /** For the files that Docker reads. */
  folder: string;
}

const DOCKER_TIMEOUT_MS = 5000;
const DOWN_TIMEOUT_MS = 15_000;
const START_TIMEOUT_MS = 30_000;
const POLL_INTERVAL_MS = 1000;
/** Long, because without a network SearXNG answers only after its own requests have timed out. */
const SEARCH_TIMEOUT_MS = 10_000;

const docker = (args: string[], timeout = DOCKER_TIMEOUT_MS, cwd?: string) =>
  promisify(execFile)('docker', args, { timeout, cwd });

const lastLineOf = (text: string) => text.trim().split('\n').pop() ?? '';

type DockerFault = Error & { code?: string | number; stderr?: string };

/** Null when Docker can run a container; else a message that says what is missing. */
async function dockerProblem(): Promise<ServiceMessage | null> {
  const fault = await docker(['info']).then(
    () => null,
    (error: DockerFault) => error,
  );
  if (fault?.code === 'ENOENT') {
    const folder = process.platform === 'win32' ? 'C:\\Program Files\\Docker' : '/usr/local/bin';
    return [
      `Docker not found — SearXNG disabled. Put the program docker in a folder of the PATH, such as ${folder}`,
      `Docker introuvable — SearXNG désactivé. Placez le programme docker dans un dossier du PATH, par exemple ${folder}`,
    ];
  }
  if (fault) {
    const reason = lastLineOf(fault.stderr ?? '');
    const seconds = DOCKER_TIMEOUT_MS / 1000;
    return [
      `Docker doesn't answer — SearXNG disabled. ${reason || `no answer within ${seconds} s`}`,
      `Docker ne répond pas — SearXNG désactivé. ${reason || `aucune réponse en ${seconds} s`}`,
    ];
  }
  try {
    await docker(['compose', 'version']);
    return null;
  } catch {
    const folder = join(process.env.DOCKER_CONFIG || join(homedir(), '.docker'), 'cli-plugins');
    return [
      `Docker Compose not found — SearXNG disabled. Put the program docker-compose in ${folder}`,
      `Docker Compose introuvable — SearXNG désactivé. Placez le programme docker-compose dans ${folder}`,
    ];
  }
}

const hasImage = () =>
  docker(['image', 'inspect', IMAGE]).then(
    () => true,
    () => false,
  );

const OFFER: ServiceMessage = [
  'The search engine is not on this computer. Start downloads it: more than 100 MB',
  'Le moteur de recherche n’est pas sur cet ordinateur. « Démarrer » le télécharge : plus de 100 Mo',
];

async function isContainerRunning(name: string): Promise<boolean> {
  const output = await docker(['inspect', '--format', '{{.State.Running}}', name]).catch(() => null);
  return output?.stdout.trim() === 'true';
}

/** Runs the search engine's container, if Docker is installed. One that still runs after the host was killed is reused. */
export class SearxngManager extends Supervisor<SearxngStatus> {
  private readonly options: SearxngOptions;
  private port: number;
  private isDownloadAllowed = false;

  constructor(options: SearxngOptions) {
    super('searxng', { state: 'stopped', message: ['SearXNG not started', 'SearXNG pas encore démarré'] });
    this.options = options;
    this.port = options.port;
  }

  /** Starts the search engine, and downloads it first if it isn't on this computer. */
  async startByHand(): Promise<void> {
    this.isDownloadAllowed = true;
    await this.start();
  }

  getEndpoint(): string {
    return `http://127.0.0.1:${this.port}`;
  }

  protected override stoppedMessage(): ServiceMessage {
    return ['SearXNG stopped', 'SearXNG arrêté'];
  }

  protected override failureMessage([english, french]: Words): ServiceMessage {
    return [`Failed to start SearXNG: ${english}`, `Échec du démarrage de SearXNG : ${french}`];
  }

  protected override async open(signal: AbortSignal): Promise<Opened<SearxngStatus>> {
    const problem = await dockerProblem();
    if (problem) return { state: 'no_docker', message: problem };
    const { port, name } = this.options;
    const stop = () => this.removeContainer();
    this.port = port;
    const isRunning = port > 0 && (await isContainerRunning(name)) && (await this.checkHealth(signal));
    // The download needs the sailor's consent: at sea, a hundred megabytes can be a month's data.
    if (!isRunning && !this.isDownloadAllowed && !(await hasImage()))
      return { state: 'stopped', message: OFFER, isOffered: true };
    this.isDownloadAllowed = false;
    if (!isRunning) {
      this.port = await openPort(port);
      this.setStatus({
        state: 'starting',
        message: ['Starting SearXNG container...', 'Démarrage du conteneur SearXNG...'],
      });
    }
    await this.writeFiles();
    if (!isRunning) {
      await this.startContainer(signal).catch(async (error) => {
        await stop();
        throw error;
      });
      const isReady = await this.waitForHealth(signal);
      if (!isReady)
        return { state: 'error', message: ['SearXNG health check timeout', 'SearXNG ne répond pas'], stop };
    }
    return { message: ['SearXNG ready', 'SearXNG prêt'], port: this.port, stop };
  }

  /** Writes the container's configuration. The secret is made only once. */
  private async writeFiles(): Promise<void> {
    const { folder } = this.options;
    await mkdir(folder, { recursive: true });
    const secret = join(folder, SECRET_FILE);
    await access(secret).catch(() =>
      writeFile(secret, secretLine(randomBytes(32).toString('hex')), { mode: 0o600 }),
    );
    for (const [name, text] of Object.entries(containerFiles({ ...this.options, port: this.port }))) {
      await writeFile(join(folder, name), text);
    }
  }

  /** Starts the container. This takes minutes when the image has to be downloaded. */
  private async startContainer(signal: AbortSignal): Promise<void> {
    signal.throwIfAborted();
    const program = startProgram('docker', ['compose', '-f', COMPOSE_FILE, 'up', '-d', '--pull', 'missing'], {
      cwd: this.options.folder,
      stdio: ['ignore', 'pipe', 'pipe'],
    });
    signal.addEventListener('abort', () => void program.stop(DOCKER_TIMEOUT_MS), { once: true });
    logOutput(program, 'searxng', console.log); // not as errors: `docker compose` reports its progress on stderr
    let lastLine = '';
    program.process.stderr?.on('data', (text: Buffer) => {
      lastLine = lastLineOf(String(text)) || lastLine;
    });
    const { code, error } = await program.exited;
    if (code !== 0)
      throw (
        error ??
        new Fault([
          `docker compose exited with code ${code} (${lastLine})`,
          `docker compose s’est arrêté avec le code ${code} (${lastLine})`,
        ])
      );
  }

  private async waitForHealth(signal: AbortSignal): Promise<boolean> {
    const timeout = AbortSignal.any([signal, AbortSignal.timeout(START_TIMEOUT_MS)]);
    while (!timeout.aborted) {
      if (await this.checkHealth(timeout)) return true;
      await pause(POLL_INTERVAL_MS, undefined, { signal: timeout }).catch(() => {});
    }
    return false;
  }

  private async checkHealth(signal: AbortSignal): Promise<boolean> {
    try {
      const timeout = AbortSignal.any([signal, AbortSignal.timeout(SEARCH_TIMEOUT_MS)]);
      const response = await fetch(`${this.getEndpoint()}/search?q=test&format=json`, { signal: timeout });
      await response.body?.cancel();
      return response.ok;
    } catch {
      return false;
    }
  }

  /** Removes the container and its volumes. Otherwise each new container would leave a volume behind. */
  private async removeContainer(): Promise<void> {
    const args = ['compose', '-f', COMPOSE_FILE, 'down', '--volumes'];
    await docker(args, DOWN_TIMEOUT_MS, this.options.folder).catch(() => {}); // removed already
  }
}
