import type { ServiceState } from '../common/servicesRegistry';
import type { Host, LocalService } from './localService';
import { registerService } from './servicesRegistry';
import type { ServiceStatus } from './supervisor';

const FILES = import.meta.glob<{ service: (host: Host) => LocalService }>(
  ['./services/*.ts', '!./services/*.test.ts'],
  { eager: true },
);

/** The services of all files in `host/services`, in the order of their start. */
export function createServices(host: Host): LocalService[] {
  const services = Object.values(FILES).map(({ service }) => service(host));
  return services.sort((a, b) => (a.order ?? 0) - (b.order ?? 0));
}

/** Starts them in their order. Resolves when each of them runs or has failed. */
export const startServices = (services: readonly LocalService[]) =>
  forEach(services, ({ runs, listed }) => listed?.autoStart !== false && runs?.start());

/** Stops them in reverse order. Resolves when all have ended. */
export const stopServices = (services: readonly LocalService[]) =>
  forEach([...services].reverse(), ({ runs }) => runs?.stop());

/** All at the same time, since some take minutes to start. An error in one doesn't keep the others from it. */
async function forEach(services: readonly LocalService[], act: (service: LocalService) => unknown) {
  await Promise.all(
    services.map(async (service) => {
      try {
        await act(service);
      } catch (error) {
        console.error('[services]', error);
      }
    }),
  );
}

/** What the panel calls the services' states; all others are "stopped". */
const LISTED_STATES: Readonly<Record<string, ServiceState['status']>> = {
  running: 'running',
  ready: 'running',
  checking: 'running',
  starting: 'starting',
  updating: 'starting',
  error: 'error',
  unknown: 'unknown',
};
const NO_STATUS: ServiceStatus & { port?: number } = { state: 'unknown', message: '' };

/** Lists them in the services panel, except those without a `listed`. */
export function listServicesInPanel(services: readonly LocalService[]): void {
  for (const { runs, listed } of services) {
    if (!runs || !listed) continue;
    registerService(listed, {
      start: () => (runs.startByHand ? runs.startByHand() : runs.start()),
      stop: () => runs.stop(),
      getState() {
        const { state, message, port = listed.ports[0] ?? null } = runs.getStatus?.() ?? NO_STATUS;
        const status = LISTED_STATES[state] ?? 'stopped';
        return { status, message, endpoint: port ? `http://127.0.0.1:${port}` : null, actualPort: port };
      },
    });
  }
}
