/*
 * Brings the ship detection program into operation in one of two ways: it uses one that already
 * answers on the usual port, or starts its own as a child process, after a download if the
 * packages are missing and the sailor has asked for them. `Supervisor` supplies `start` and
 * `stop`, while `open` here does the work between them and reports its progress through
 * `setStatus`. The field `port` ties the parts together: `open` updates it, and `getEndpoint`
 * reads it, so the endpoint can change with a start.
 */
import { join } from 'node:path';
import * as v from 'valibot';
import type { Words } from '../../../common/fault';
import type { ServiceMessage } from '../../../common/servicesRegistry';
import { DetectionHealth, type ShipDetectionStatus } from '../../../common/shipDetection';
import { openServerProgram } from '../../childProgram';
import { openPort } from '../../ports';
import { type Opened, Supervisor } from '../../supervisor';
import { DOWNLOAD_BYTES, installLookout, isInstalled, NO_NETWORK } from './installLookout';

const PROGRAM = join(import.meta.dirname, 'shipDetectionServer.js');
const HEALTH_TIMEOUT_MS = 2000;
const START_TIMEOUT_MS = 20_000;

export interface ShipDetectionOptions {
  /** The program's usual port; 0 means any free one. */
  port: number;
  /** For the program's packages and saved images. */
  folder: string;
  /** Origin of the only page that may control the program. */
  pageOrigin: string;
}

/** Runs the ship detection program. It needs much computing power, so it only starts on request. */
export class ShipDetectionManager extends Supervisor<ShipDetectionStatus> {
  private readonly options: ShipDetectionOptions;
  private port: number;
  /**
   * Permission for a single download. `install` gives it, and `open` uses it up.
   */
  private isInstallAllowed = false;

  constructor(options: ShipDetectionOptions) {
    // `withOffer` is called directly, because `setStatus` needs `this.options`, which can't be set
    // before `super` returns.
    super(
      'ship-detection',
      withOffer(options.folder, 'stopped', [
        'Ship detection not started',
        'Détection de navires pas encore démarrée',
      ]),
    );
    this.options = options;
    this.port = options.port;
  }

  getEndpoint(): string {
    return `http://127.0.0.1:${this.port}`;
  }

  /** Installs the detector, if it is missing, and starts it. */
  async install(): Promise<void> {
    this.isInstallAllowed = true;
    await this.start();
  }

  protected override stoppedMessage(): ServiceMessage {
    return ['Ship detection stopped', 'Détection de navires arrêtée'];
  }

  protected override failureMessage(reason: Words): ServiceMessage {
    // This compares identity, not text: only the very object `NO_NETWORK` passes unchanged, not a
    // copy with the same words.
    if (reason === NO_NETWORK) return reason;
    const [english, french] = reason;
    // A reason such as 'exited with code 1' continues the sentence: 'Ship detection server exited
    // with code 1'. Other reasons follow a colon.
    return english.startsWith('exited')
      ? [`Ship detection server ${english}`, `Détection de navires : ${french}`]
      : [
          `Ship detection startup failed: ${english}`,
          `La détection de navires n’a pas pu démarrer : ${french}`,
        ];
  }

  /**
   * The offer is worked out anew whenever the program is off, so it disappears once the detector
   * is installed and is there again after a failed installation.
   */
  protected override setStatus(status: ShipDetectionStatus): void {
    const isOff = status.state === 'stopped' || status.state === 'error';
    super.setStatus(isOff ? withOffer(this.options.folder, status.state, status.message) : status);
  }

  /** If a detection program already runs on the usual port, that one is used, and never stopped. */
  protected override async open(signal: AbortSignal): Promise<Opened<ShipDetectionStatus>> {
    const { port, folder, pageOrigin } = this.options;
    // With port 0 there is no usual port to ask. A refused connection or a timeout counts as no
    // program.
    const runningProgram = port ? await askHealth(port).catch(() => null) : null;
    if (runningProgram) {
      this.port = port;
      // Unlike the return at the end, this one hands over nothing of a process, so there is
      // nothing to stop.
      return ready(runningProgram, port);
    }
    if (!isInstalled(folder)) {
      // A missing permission ends in 'stopped' rather than in an error, and the status then
      // carries the offer.
      if (!this.isInstallAllowed)
        return {
          state: 'stopped',
          message: ['Ship detection is not installed', 'Détection de navires non installée'],
        };
      // Withdrawn before the download begins, so that after a failure a plain `start` doesn't
      // download again.
      this.isInstallAllowed = false;
      await this.fetchPackages(signal);
    }
    // The port obtained can differ from the option, as with 0, so the program's environment and
    // the health request below both use `this.port`.
    this.port = await openPort(port);
    this.setStatus({
      state: 'starting',
      message: ['Starting ship detection server...', 'Démarrage de la détection de navires...'],
    });
    const { result, ...running } = await openServerProgram(
      {
        command: process.execPath,
        args: [PROGRAM],
        env: {
          SHIP_DETECTION_PORT: String(this.port),
          SHIP_DETECTION_FOLDER: folder,
          SHIP_DETECTION_PAGE: pageOrigin,
        },
        name: 'ship-detection',
        ask: () => askHealth(this.port),
        startTimeoutMs: START_TIMEOUT_MS,
      },
      signal,
    );
    return { ...ready(result, this.port), ...running };
  }

  private async fetchPackages(signal: AbortSignal): Promise<void> {
    const reportProgress = (progress: number) =>
      this.setStatus({
        state: 'downloading',
        message: ['Installing ship detection...', 'Installation de la détection de navires...'],
        progress,
      });
    // Shows the state 'downloading' at once, before the installation reports any progress.
    reportProgress(0);
    await installLookout(this.options.folder, reportProgress, signal);
  }
}

/** Null when another program answers on the port. */
async function askHealth(port: number): Promise<DetectionHealth | null> {
  const response = await fetch(`http://127.0.0.1:${port}/health`, {
    signal: AbortSignal.timeout(HEALTH_TIMEOUT_MS),
  });
  // An HTTP error is checked as null, which doesn't fit the schema and so gives null. A failed
  // connection or a body that isn't JSON rejects instead.
  const health = v.safeParse(DetectionHealth, response.ok ? await response.json() : null);
  return health.success ? health.output : null;
}

function ready({ modelLoaded, panoConnected, ptzConnected }: DetectionHealth, port: number) {
  const message = `Ship detection ready (model: ${modelLoaded ? 'loaded' : 'not loaded'})`;
  return { message, modelLoaded, panoConnected, ptzConnected, port };
}

/** Adds the size of the download to a status while the detector isn't installed. */
function withOffer(
  folder: string,
  state: ShipDetectionStatus['state'],
  message: ServiceMessage,
): ShipDetectionStatus {
  // Spreading `false` adds nothing, so an installed detector has no `offeredBytes` field at all.
  return { state, message, ...(!isInstalled(folder) && { offeredBytes: DOWNLOAD_BYTES }) };
}
