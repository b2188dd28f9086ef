import { existsSync } from 'node:fs';
import { cp, mkdir, readdir, rm } from 'node:fs/promises';
import { availableParallelism } from 'node:os';
import { dirname, join } from 'node:path';
import { Fault, type Words } from '../../common/fault';
import type { LlmServerStatus } from '../../common/llmServer';
import type { Service } from '../../common/services';
import type { ServiceMessage } from '../../common/servicesRegistry';
import { openServerProgram, startProgram } from '../childProgram';
import { downloadFile, HttpFault, request } from '../download';
import { moveFile } from '../moveFile.mjs';
import { USER_AGENT } from '../outgoing';
import { inspectPort, openPort } from '../ports';
import type { DesktopSettings } from '../store';
import { type Opened, Supervisor } from '../supervisor';
import { getModelConfig } from './llmProfile';

const MIB = 1024 ** 2;
const HEALTH_TIMEOUT_MS = 2000;
const GRACE_MS = 5000;

export interface LlmOptions {
  /** The server's usual port; 0 means any free one. */
  port: number;
  userDataFolder: string;
  settings: DesktopSettings;
  /** Two downloads: the archive with the server program and its libraries, and the file of the model. */
  sources: { server: Service; model: Service };
}

const canBeDownloaded = ({ url, sha256 }: Service) => url !== '' && Boolean(sha256);

/** Runs the language model on this computer. Downloads it first, but only once the sailor has agreed. */
export class LlmManager extends Supervisor<LlmServerStatus> {
  private readonly options: LlmOptions;
  private readonly profile = getModelConfig();
  private port: number;
  private isDownloadAllowed = false;

  constructor(options: LlmOptions) {
    super('llm', { state: 'stopped', message: ['LLM not started', 'Modèle pas encore démarré'] });
    this.options = options;
    this.port = options.port;
  }

  /** The base address of the model's API. Empty before the first start if the port isn't fixed. */
  getLocalEndpoint(): string {
    return this.port === 0 ? '' : `http://127.0.0.1:${this.port}/v1`;
  }

  /** Downloads what is missing, and starts the model. */
  async download(): Promise<void> {
    this.isDownloadAllowed = true;
    await this.restart();
  }

  protected override stoppedMessage(): ServiceMessage {
    return ['LLM stopped', 'Modèle arrêté'];
  }

  protected override failureMessage([english, french]: Words): ServiceMessage {
    return english.startsWith('exited')
      ? [`LLM server ${english}`, `Serveur du modèle : ${french}`]
      : [`LLM start failed: ${english}`, `Échec du démarrage du modèle : ${french}`];
  }

  private get serverPath(): string {
    const name = process.platform === 'win32' ? 'llama-server.exe' : 'llama-server';
    return join(this.options.userDataFolder, 'bin', name);
  }

  private get modelPath(): string {
    const ownModel = this.options.settings.get('llm.modelPath');
    if (typeof ownModel === 'string' && ownModel && existsSync(ownModel)) return ownModel;
    return join(this.options.userDataFolder, 'models', this.profile.filename);
  }

  protected override async open(signal: AbortSignal): Promise<Opened<LlmServerStatus>> {
    const { serverPath, modelPath } = this;
    const { server, model } = this.options.sources;
    const missing = [
      ...(existsSync(serverPath) ? [] : [{ path: serverPath, source: server }]),
      ...(existsSync(modelPath) ? [] : [{ path: modelPath, source: model }]),
    ];
    if (!missing.every(({ source }) => canBeDownloaded(source))) {
      const paths = missing.map(({ path }) => path);
      return {
        state: 'error',
        message: this.failureMessage([
          `these files are missing: ${paths.join(' and ')}`,
          `il manque ${paths.join(' et ')}`,
        ]),
        isMissing: true,
      };
    }
    if (missing.length > 0 && !this.isDownloadAllowed) {
      const { label } = this.profile;
      const message = [`${label} is not on this computer`, `${label} n’est pas sur cet ordinateur`] as const;
      const sizes = await Promise.all(missing.map(({ source }) => sizeOf(source.url, signal))).catch(
        () => null,
      );
      if (!sizes) return { state: 'stopped', message, isMissing: true }; // no network: there is nothing to offer
      return { state: 'stopped', message, offeredBytes: sizes.reduce((sum, size) => sum + size, 0) };
    }
    this.isDownloadAllowed = false;
    if (!existsSync(serverPath)) await this.downloadServer(server, signal);
    if (!existsSync(modelPath)) await this.fetch(model, modelPath, this.profile.label, signal);
    return this.spawnServer(serverPath, modelPath, signal);
  }

  private async fetch({ url, sha256 }: Service, path: string, name: string, signal: AbortSignal) {
    let reportedPercent = -1;
    this.setStatus({
      state: 'downloading',
      message: [`Downloading ${name}...`, `Téléchargement de ${name}...`],
      progress: 0,
    });
    await downloadFile({
      url,
      path,
      sha256,
      signal,
      onProgress: (received, total) => {
        const progress = total ? Math.round((100 * received) / total) : reportedPercent;
        if (signal.aborted || total === null || progress === reportedPercent) return;
        reportedPercent = progress;
        const receivedMb = Math.round(received / MIB);
        const totalMb = Math.round(total / MIB);
        this.setStatus({
          state: 'downloading',
          message: [
            `Downloading ${name}: ${receivedMb} MB / ${totalMb} MB`,
            `Téléchargement de ${name} : ${receivedMb} Mo / ${totalMb} Mo`,
          ],
          progress,
        });
      },
    });
  }

  /** Installs the server program with its whole folder: it needs the libraries there, and the symbolic links to them. */
  private async downloadServer(source: Service, signal: AbortSignal): Promise<void> {
    const folder = join(this.options.userDataFolder, 'tmp-llama-download');
    const archive = join(folder, 'archive');
    const extracted = join(folder, 'extracted');
    await this.fetch(source, archive, 'llama-server', signal);
    try {
      this.setStatus({
        state: 'downloading',
        message: ['Extracting llama-server...', 'Extraction de llama-server...'],
      });
      await mkdir(extracted, { recursive: true });
      // A relative path, because some versions of tar take the "C:" of an absolute one for a host name.
      const { code, error } = await startProgram('tar', ['-xf', '../archive'], { cwd: extracted }).exited;
      if (code !== 0)
        throw (
          error ?? new Fault(['llama-server could not be extracted', 'llama-server n’a pas pu être extrait'])
        );
      const name = this.serverPath.slice(dirname(this.serverPath).length + 1);
      const files = await readdir(extracted, { recursive: true, withFileTypes: true });
      const programFile = files.find((file) => file.isFile() && file.name === name);
      if (!programFile) throw new Fault([`${name} not found in archive`, `${name} n’est pas dans l’archive`]);
      signal.throwIfAborted();
      // The program is copied last, because its presence means that the installation is complete.
      const program = join(programFile.parentPath, name);
      const filter = (path: string) => path !== program;
      await cp(programFile.parentPath, dirname(this.serverPath), {
        recursive: true,
        verbatimSymlinks: true,
        filter,
      });
      await cp(program, `${this.serverPath}.part`);
      await moveFile(`${this.serverPath}.part`, this.serverPath);
    } finally {
      await rm(folder, { recursive: true, force: true });
    }
  }

  private async spawnServer(command: string, modelPath: string, signal: AbortSignal) {
    const { settings } = this.options;
    const port = await openPort(this.options.port);
    this.port = port;
    this.setStatus({
      state: 'starting',
      message: ['Starting LLM server...', 'Démarrage du modèle...'],
      port,
    });
    const { result: _, ...running } = await openServerProgram(
      {
        command,
        args: [
          '--model',
          modelPath,
          '--port',
          String(port),
          '--ctx-size',
          String(await this.contextSize()),
          '--n-gpu-layers',
          String(settings.get('llm.gpuLayers', this.profile.gpuLayers)),
          '--threads',
          String(Math.max(1, Math.floor(availableParallelism() / 2))),
          '--host',
          '127.0.0.1',
          '--jinja', // without it older servers refuse requests in which the model may call tools
        ],
        name: 'llama-server',
        async ask(pid) {
          const health = `http://127.0.0.1:${port}/health`;
          const response = await fetch(health, { signal: AbortSignal.timeout(HEALTH_TIMEOUT_MS) });
          if (!response.ok) return null;
          // If the response doesn't look like llama-server's, check that the port isn't held by another program.
          if (/"status"\s*:\s*"ok"/.test(await response.text())) return true;
          return (await inspectPort(port)).some((holder) => holder.pid === pid) || null;
        },
        startTimeoutMs: this.profile.startTimeoutMs,
        graceMs: GRACE_MS,
      },
      signal,
    );
    return { message: ['LLM ready', 'Modèle prêt'] as const, port, ...running };
  }

  /** The context size from the settings. A size below what the assistants need is first raised in the settings. */
  private async contextSize(): Promise<number> {
    const { settings } = this.options;
    const stored = Number(settings.get('llm.contextSize')) || 0;
    if (stored >= this.profile.contextSize) return stored;
    await settings.set('llm.contextSize', this.profile.contextSize);
    return this.profile.contextSize;
  }
}

/** The size of a file on its server, in bytes. */
async function sizeOf(url: string, signal: AbortSignal): Promise<number> {
  const response = await request(url, { headers: { 'User-Agent': USER_AGENT }, signal });
  await response.body?.cancel();
  if (!response.ok) throw new HttpFault(response.status, url);
  return Number(response.headers.get('content-length')) || 0;
}
