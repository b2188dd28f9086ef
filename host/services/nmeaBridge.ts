import { once } from 'node:events';
import { connect } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { promisify } from 'node:util';
import * as v from 'valibot';
import { messageOf } from '../../common/messageOf';
import { isNmeaSentence } from '../../common/nmea';
import {
  type BridgeSendResult,
  NMEA_BRIDGE_PORT,
  type PlotterFailure,
  type SentencesForPlotter,
} from '../../common/nmeaBridge';
import { type BridgeOf, bridgeMethod, type Host, type LocalService } from '../localService';
import { json, type LoopbackRequest, plainText, startLoopbackServer } from '../loopbackServer';
import { type Opened, type ServiceStatus, Supervisor } from '../supervisor';

/** Sends routes from the page to a plotter on the boat's network, by NMEA 0183 over TCP. */
export const service = ({ environment }: Host) => {
  const bridge = new NmeaBridge(environment.portFor(NMEA_BRIDGE_PORT), environment.pageOrigin);
  return {
    order: 110,
    lifecycle: bridge,
    panelEntry: {
      id: 'nmea-bridge',
      label: ['NMEA bridge', 'Passerelle NMEA'],
      kind: 'host',
      ports: [NMEA_BRIDGE_PORT],
      description: [
        `Sends routes to a plotter (port ${NMEA_BRIDGE_PORT})`,
        `Envoie les routes à un traceur (port ${NMEA_BRIDGE_PORT})`,
      ],
      autoStart: true,
    },
    bridge: {
      /** The bridge's port; null while the bridge isn't running. */
      getNmeaBridgePort: bridgeMethod('nmeaBridge:getPort', () => bridge.getStatus().port),
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}

type BridgeStatus = ServiceStatus & { port: number | null };

/**
 * The bridge's HTTP server. If another program already listens on the port, it is assumed to be the sailor's own NMEA bridge,
 * and is used instead.
 */
export class NmeaBridge extends Supervisor<BridgeStatus> {
  private readonly port: number;
  private readonly pageOrigin: string;

  constructor(port: number, pageOrigin: string) {
    super('nmea-bridge', { state: 'stopped', message: ['Stopped', 'Arrêtée'], port: null });
    this.port = port;
    this.pageOrigin = pageOrigin;
  }

  protected override setStatus(status: BridgeStatus) {
    super.setStatus({ ...status, port: status.state === 'running' ? status.port : null });
  }

  protected override async open(): Promise<Opened<BridgeStatus>> {
    const { pageOrigin } = this;
    const sharing = { origin: pageOrigin, methods: 'GET, POST, OPTIONS', requestHeaders: 'Content-Type' };
    // Refuses requests from other web pages, which could otherwise send to the boat's plotter.
    const forPage = (handle: (request: LoopbackRequest) => unknown) => async (request: LoopbackRequest) =>
      request.headers.origin === pageOrigin
        ? json(await handle(request))
        : plainText(403, 'For this program only');
    const routes = {
      '/health': forPage(() => ({ ok: true })),
      '/send': forPage(async ({ body }) => sendChecked(String(await body()))),
    };
    try {
      const server = await startLoopbackServer(this.port, routes, sharing);
      return { message: `Port ${server.port}`, port: server.port, stop: () => server.close() };
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
      return {
        message: [
          `Another program serves at port ${this.port}`,
          `Un autre programme sert le port ${this.port}`,
        ],
        port: this.port,
      };
    }
  }
}

const Sentences = v.object({
  host: v.pipe(v.string(), v.trim(), v.nonEmpty('The plotter has no address')),
  port: v.pipe(
    v.number(),
    v.check((port) => Number.isInteger(port) && port > 0 && port < 65_536, 'No such port'),
  ),
  sentences: v.pipe(
    v.array(v.pipe(v.string(), v.check(isNmeaSentence, 'Not a whole sentence'))),
    v.minLength(1, 'Nothing to send'),
  ),
  delay: v.pipe(v.number(), v.minValue(0), v.maxValue(10_000)),
});

/** Validates a request before sending its sentences. */
function sendChecked(text: string): BridgeSendResult | Promise<BridgeSendResult> {
  const request = v.safeParse(v.pipe(v.string(), v.parseJson(), Sentences), text, { abortEarly: true });
  if (request.success) return sendToPlotter(request.output);
  const [issue] = request.issues;
  return { ok: false, error: `${issue.message}: ${issue.input}` };
}

const TIMEOUT_MS = 5000;
/**
 * Pause after the last sentence. If the plotter has closed the connection before receiving it, the error arrives within this
 * time.
 */
const LAST_PAUSE_MS = 200;

/** Names of the failures, by the system's error code. */
const FAILURES: Record<string, keyof typeof REASONS> = {
  ECONNREFUSED: 'refused',
  ECONNRESET: 'hungUp',
  EPIPE: 'hungUp',
  ENOTFOUND: 'unknown',
  EAI_AGAIN: 'unknown',
  EHOSTUNREACH: 'unreachable',
  ENETUNREACH: 'unreachable',
  ETIMEDOUT: 'silent',
};

const REASONS = {
  refused: 'takes no connection',
  hungUp: 'has hung up',
  unknown: 'is not known in this network',
  unreachable: 'can’t be reached',
  silent: 'does not answer',
} satisfies Partial<Record<PlotterFailure, string>>;

const failure = (code: string) => Object.assign(new Error(code), { code });

/** Sends each sentence once. It counts as a success only if the plotter has kept the connection to the end. */
export async function sendToPlotter(sending: SentencesForPlotter): Promise<BridgeSendResult> {
  const { host, port, sentences, delay } = sending;
  const plotter = connect({ host, port });
  plotter.resume(); // discards what the plotter sends
  const finished = new AbortController();
  const disconnected = new Promise<never>((_, reject) => {
    plotter.once('error', reject);
    plotter.once('end', () => reject(failure('EPIPE')));
  });
  const inTime = async (step: Promise<unknown>) => {
    const { signal } = finished;
    const timeout = pause(TIMEOUT_MS, undefined, { signal }).then(() => {
      throw failure('ETIMEDOUT');
    });
    await Promise.race([disconnected, step, timeout]);
  };
  const write = promisify((text: string, callback: (error?: Error | null) => void) =>
    plotter.write(text, callback),
  );
  let sent = 0;
  try {
    await inTime(once(plotter, 'connect'));
    for (const sentence of sentences) {
      await inTime(write(`${sentence}\r\n`));
      sent++;
      const isLast = sent === sentences.length;
      await Promise.race([disconnected, pause(isLast ? Math.max(delay, LAST_PAUSE_MS) : delay)]);
    }
    return { ok: true, sent };
  } catch (error) {
    const progress = sent > 0 ? ` after ${sent} of ${sentences.length} sentences` : '';
    const { code = '' } = error as NodeJS.ErrnoException;
    const why = FAILURES[code];
    const reason = why ? `${host}:${port} ${REASONS[why]}` : messageOf(error);
    return { ok: false, error: reason + progress, why, sent };
  } finally {
    finished.abort();
    plotter.on('error', () => {}); // reported already
    plotter.end();
    setTimeout(() => plotter.destroy(), TIMEOUT_MS).unref();
  }
}
