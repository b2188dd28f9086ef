import type { ServiceState } from '../common/servicesRegistry';
import type { Host, LocalService } from './localService';
import { registerService } from './servicesRegistry';
import type { ServiceStatus } from './supervisor';

const FILES = import.meta.glob<{ service: (host: Host) => LocalService }>(
  ['./services/*.ts', '!./services/*.test.ts'],
  { eager: true },
);

/** Creates the service of each file in `host/services`, in start order. */
export function createServices(host: Host): LocalService[] {
  const services = Object.values(FILES).map(({ service }) => service(host));
  return services.sort((a, b) => (a.order ?? 0) - (b.order ?? 0));
}

/** Starts the services in order, except those that only the sailor starts. Resolves when each of them runs or has failed. */
export const startServices = (services: readonly LocalService[]) =>
  callEach(services, ({ lifecycle, panelEntry }) => panelEntry?.autoStart !== false && lifecycle?.start());

/** Stops the services in reverse order. Resolves when all have ended. */
export const stopServices = (services: readonly LocalService[]) =>
  callEach([...services].reverse(), ({ lifecycle }) => lifecycle?.stop());

/**
 * Calls `act` for each service in order, without waiting for the one before, since some take minutes. Errors are only logged.
 */
async function callEach(services: readonly LocalService[], act: (service: LocalService) => unknown) {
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

/** The state that the services panel shows for each state of a service. For states not listed here it shows "stopped". */
const PANEL_STATES: Readonly<Record<string, ServiceState['status']>> = {
  running: 'running',
  ready: 'running',
  checking: 'running',
  starting: 'starting',
  updating: 'starting',
  error: 'error',
  unknown: 'unknown',
};
const NO_STATUS: ServiceStatus & { port?: number } = { state: 'unknown', message: '' };

/** Adds the services that have a `panelEntry` to the services panel. */
export function listServicesInPanel(services: readonly LocalService[]): void {
  for (const { lifecycle, panelEntry } of services) {
    if (!lifecycle || !panelEntry) continue;
    registerService(panelEntry, {
      start: () => (lifecycle.startByHand ? lifecycle.startByHand() : lifecycle.start()),
      stop: () => lifecycle.stop(),
      getState() {
        const { state, message, port = panelEntry.ports[0] ?? null } = lifecycle.getStatus?.() ?? NO_STATUS;
        const status = PANEL_STATES[state] ?? 'stopped';
        return { status, message, endpoint: port ? `http://127.0.0.1:${port}` : null, actualPort: port };
      },
    });
  }
}
