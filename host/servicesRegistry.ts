/*
 * Keeps the services and their controllers in one module-level map and offers what a panel needs:
 * list, start, stop, restart, a report on ports, and killing a process that occupies one. Starts
 * and stops run through `act`, which turns exceptions into results. `reportPorts` builds on
 * `listServices`, and `killPid` on a new `reportPorts`, so services must be registered before
 * their ports count.
 */
import { type Words, wordsOf } from '../common/fault';
import type {
  ListedService,
  PortReport,
  ServiceActionResult,
  ServiceDescriptor,
  ServiceState,
} from '../common/servicesRegistry';
import { inspectPort, probePort } from './ports';

/**
 * A controller may lack `start` or `stop`; `act` then answers with the text from `MISSING`.
 * `getState` is called for each listing, and an exception from it makes the whole listing fail.
 */
export interface ServiceController {
  start?(): Promise<void> | void;
  stop?(): Promise<void> | void;
  getState(): Omit<ServiceState, 'id'>;
}

/** The services in the services panel, by id. */
const services = new Map<string, { descriptor: ServiceDescriptor; controller: ServiceController }>();

/**
 * Registering an id again replaces its entry, which keeps its old place in the list.
 */
export function registerService(descriptor: ServiceDescriptor, controller: ServiceController): void {
  services.set(descriptor.id, { descriptor, controller });
}

export function listServices(): ListedService[] {
  return [...services.values()].map(({ descriptor, controller }) => ({
    ...descriptor,
    ...controller.getState(),
  }));
}

/** `ok` only means that the start was attempted: the service's state says whether it runs. */
export const startService = (id: string) => act(id, 'start', ['Started', 'Démarré']);
export const stopService = (id: string) => act(id, 'stop', ['Stopped', 'Arrêté']);

/**
 * `restartService` compares with `MISSING.stop` by identity, so `act` must return these very
 * arrays, not copies.
 */
const MISSING: Record<'start' | 'stop', Words> = {
  start: ['No start handler', 'Ce service ne se démarre pas'],
  stop: ['No stop handler', 'Ce service ne s’arrête pas'],
};

async function act(
  id: string,
  action: 'start' | 'stop',
  successMessage: Words,
): Promise<ServiceActionResult> {
  const controller = services.get(id)?.controller;
  if (!controller?.[action]) return { ok: false, message: MISSING[action] };
  try {
    // `await` covers both plain and asynchronous handlers, so either kind of failure reaches the
    // `catch`.
    await controller[action]();
    return { ok: true, message: successMessage };
  } catch (error) {
    return { ok: false, message: wordsOf(error) };
  }
}

export async function restartService(id: string): Promise<ServiceActionResult> {
  const stopped = await stopService(id);
  // A service that can't be stopped is still started, but a stop that failed ends the restart
  // here.
  return stopped.ok || stopped.message === MISSING.stop ? startService(id) : stopped;
}

/** For each port of a service: whether it is in use, and by which processes. */
export async function reportPorts(): Promise<PortReport[]> {
  const listed = listServices();
  // A port that two services share is reported once. The comparator is needed because the default
  // sort compares text and would put 10000 before 8082.
  const ports = [...new Set(listed.flatMap((service) => service.ports))].sort((a, b) => a - b);
  const reports: PortReport[] = [];
  for (const port of ports) {
    const inUse = await probePort(port);
    // A running service owns a port it declares, unless it reports a different actual one: with
    // ports 8082 and 8083 and `actualPort` 8083, it owns 8083 alone.
    const owner = listed.find(
      ({ ports, status, actualPort }) =>
        ports.includes(port) && status === 'running' && (!actualPort || actualPort === port),
    );
    reports.push({
      port,
      inUse,
      holders: inUse ? await inspectPort(port) : [],
      ...(owner && { ourService: owner.id }),
    });
  }
  return reports;
}

const refused = (...message: Words): ServiceActionResult => ({ ok: false, message });

const SIGNALS = ['SIGTERM', 'SIGKILL'] as const;

/** Kills a process, but only one that is listening on a service's port. */
export async function killPid(pid: number, signal = 'SIGTERM'): Promise<ServiceActionResult> {
  // For `process.kill`, zero and negative numbers can mean whole process groups, so they must not
  // get through.
  if (!Number.isInteger(pid) || pid <= 1)
    return refused(`Refusing to kill PID ${pid}`, `Refus d’arrêter le processus ${pid}`);
  if (pid === process.pid)
    return refused(
      'Cannot kill the Brivanta main process from here',
      'Le processus principal de Brivanta ne s’arrête pas d’ici',
    );
  const allowedSignal = SIGNALS.find((name) => name === signal);
  if (!allowedSignal) return refused(`Refusing to send ${signal}`, `Refus d’envoyer ${signal}`);
  // Looked up at the time of the call, so an earlier report that is out of date doesn't decide.
  const holders = (await reportPorts()).flatMap((report) => report.holders);
  if (!holders.some((holder) => holder.pid === pid)) {
    return refused(
      `PID ${pid} holds none of Brivanta's ports`,
      `Le processus ${pid} n’occupe aucun port de Brivanta`,
    );
  }
  try {
    // Success means that the signal was sent, not that the process has ended. A process that is
    // already gone makes this throw.
    process.kill(pid, allowedSignal);
    return {
      ok: true,
      message: [`Sent ${allowedSignal} to PID ${pid}`, `${allowedSignal} envoyé au processus ${pid}`],
    };
  } catch (error) {
    return { ok: false, message: wordsOf(error) };
  }
}
