/*
 * Keeps a tide server available on the loopback interface and tells the rest of the program its
 * port. `open` first asks the usual port for its health and adopts a service that answers well;
 * otherwise it picks a port, starts the server as a child process and waits for the same health
 * check. The chosen port is kept in `port`, from which the endpoint and each status are filled, so
 * it has to be set before a status is published.
 */
import { join } from 'node:path';
import * as v from 'valibot';
import type { Words } from '../../common/fault';
import type { ServiceMessage } from '../../common/servicesRegistry';
import { TIDE_ENDPOINT_PATH, TIDE_SERVICE_PORT, TideHealth } from '../../common/tideService';
import { openServerProgram } from '../childProgram';
import { type BridgeOf, bridgeMethod, type Host, type LocalService } from '../localService';
import { json } from '../loopbackServer';
import { openPort } from '../ports';
import { type Opened, type ServiceStatus, Supervisor } from '../supervisor';

/** Runs the tide service, which predicts heights of tide without a network. */
export const service = ({ environment }: Host) => {
  const server = new TideServerManager(environment.portFor(TIDE_SERVICE_PORT));
  return {
    order: 90,
    lifecycle: server,
    panelEntry: {
      id: 'tide',
      label: ['Tide service', 'Service des marées'],
      kind: 'host',
      ports: [TIDE_SERVICE_PORT],
      description: [
        `Predicts heights of tide (port ${TIDE_SERVICE_PORT})`,
        `Prédit les hauteurs de marée (port ${TIDE_SERVICE_PORT})`,
      ],
      autoStart: true,
    },
    routes: { [TIDE_ENDPOINT_PATH]: () => json({ port: server.getStatus().port }) },
    bridge: {
      getTideEndpoint: bridgeMethod('tide:getEndpoint', () => server.getEndpoint()),
    },
  } satisfies LocalService;
};

/**
 * Adds the bridge methods to the shared type. They are derived from `service`, so a change there
 * reaches the callers' types too.
 */
declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}

export interface TideServerStatus extends ServiceStatus {
  /** The number of tidal constituents that the service uses. */
  components?: number;
  port: number;
}

const PROGRAM = join(import.meta.dirname, 'tideServer.js');
const HEALTH_TIMEOUT_MS = 2000;
const START_TIMEOUT_MS = 150_000;

/** Asks the tide service on a port for its health. Null when it isn't ready, or another program answers. */
async function askHealth(port: number): Promise<{ components: number } | null> {
  // Rejects, instead of giving null, when nothing listens on the port, when the answer takes over
  // 2 s or when its body isn't JSON. Callers have to expect both outcomes.
  const response = await fetch(`http://127.0.0.1:${port}/health`, {
    signal: AbortSignal.timeout(HEALTH_TIMEOUT_MS),
  });
  const health = v.safeParse(TideHealth, response.ok ? await response.json() : null);
  return health.success && health.output.status === 'ok'
    ? { components: health.output.components ?? 0 }
    : null;
}

export class TideServerManager extends Supervisor<TideServerStatus> {
  /**
   * Stays fixed while `port` changes, so that each new `open` tries the usual port first again.
   */
  private readonly usualPort: number;
  private port: number;
  private readonly program: string;

  /** Port 0 means any free one. */
  constructor(port: number, program = PROGRAM) {
    // The port is passed directly, because `this.port` can't be set before `super` returns.
    super('tide-server', {
      state: 'stopped',
      message: ['Tide server not started', 'Serveur de marées pas encore démarré'],
      port,
    });
    this.usualPort = port;
    this.port = port;
    this.program = program;
  }

  getEndpoint(): string {
    return `http://127.0.0.1:${this.port}`;
  }

  /**
   * Replaces whatever port the caller passed by the current one. `open` relies on this when it
   * copies the old status after choosing a new port.
   */
  protected override setStatus(status: TideServerStatus) {
    super.setStatus({ ...status, port: this.port });
  }

  protected override stoppedMessage(): ServiceMessage {
    return ['Tide server stopped', 'Serveur de marées arrêté'];
  }

  protected override failureMessage([english, french]: Words): ServiceMessage {
    // A text that starts with "exited" continues the sentence "Tide server ...". Any other text is
    // shown as the reason for a failed start. The French sentence fits both.
    return [
      english.startsWith('exited') ? `Tide server ${english}` : `Tide startup failed: ${english}`,
      `Échec du serveur de marées : ${french}`,
    ];
  }

  /** If a tide service already runs on the usual port, it is used, and keeps running when the program ends. */
  protected override async open(signal: AbortSignal): Promise<Opened<TideServerStatus>> {
    // Port 0 can't be asked, so the search is skipped. A refused connection or a timeout counts as
    // no service, and a new one is started.
    const runningService = this.usualPort ? await askHealth(this.usualPort).catch(() => null) : null;
    if (runningService) {
      this.port = this.usualPort;
      // Only the ready status is returned, with nothing of a child process, since none was started
      // here.
      return this.ready(runningService.components);
    }
    this.port = await openPort(this.usualPort);
    this.setStatus({
      ...this.getStatus(),
      state: 'starting',
      message: ['Starting tide server...', 'Démarrage du serveur de marées...'],
    });
    // `result` is the health that `ask` got. The remaining fields describe the running program and
    // are handed on with the ready status.
    const { result, ...running } = await openServerProgram(
      {
        command: process.execPath,
        args: [this.program, '--port', String(this.port)],
        name: 'tide-server',
        ask: () => askHealth(this.port),
        startTimeoutMs: START_TIMEOUT_MS,
      },
      signal,
    );
    return { ...this.ready(result.components), ...running };
  }

  private ready(components: number): Opened<TideServerStatus> {
    return {
      message: [
        `Tide server ready (${components} components)`,
        `Serveur de marées prêt (${components} composantes)`,
      ],
      components,
      port: this.port,
    };
  }
}
