import type { Services } from '../common/services';
import { fileResponse } from './fileResponse';
import {
  decodePath,
  type HttpResponse,
  json,
  plainText,
  type Routes,
  startLoopbackServer,
  type Upgrades,
} from './loopbackServer';
import { type Opened, type ServiceStatus, Supervisor } from './supervisor';

export interface PageOptions {
  port: number;
  /** The built page; null serves it from its sources. */
  folder: string | null;
  services: Services;
  /** Further routes at the page's address. */
  routes?: Routes;
  upgrades?: Upgrades;
}

export interface PageStatus extends ServiceStatus {
  port?: number;
}

/** An empty page in the background colour, for the moment before the real one loads. */
const BOOT_PAGE =
  '<!doctype html><html lang="en"><title>Brivanta</title><body style="background:#0a1628"></body></html>';

/** The HTTP server of the page. */
export class PageManager extends Supervisor<PageStatus> {
  private readonly options: PageOptions;

  constructor(options: PageOptions) {
    super('page', { state: 'stopped', message: ['Page not served yet', 'Page pas encore servie'] });
    this.options = options;
  }

  protected override async open(): Promise<Opened<PageStatus>> {
    const { port, folder, services, upgrades = {} } = this.options;
    const routes: Routes = {
      '/boot': () => ({
        status: 200,
        headers: { 'Content-Type': 'text/html; charset=utf-8' },
        body: BOOT_PAGE,
      }),
      '/services.json': () => json(services),
      ...this.options.routes,
    };
    const server = folder
      ? await startLoopbackServer(
          port,
          { ...routes, '/': ({ path }) => serveFile(folder, path) },
          undefined,
          upgrades,
        )
      : await (await import('./sourcePageServer')).startSourcePageServer(port, routes, upgrades);
    return {
      message: [`Page served on port ${server.port}`, `Page servie sur le port ${server.port}`],
      port: server.port,
      stop: () => server.close(),
    };
  }
}

async function serveFile(folder: string, path: string): Promise<HttpResponse> {
  const name = path === '/' ? 'index.html' : decodePath(path);
  // Built files carry a hash of their content in their name; all others may change with the next version.
  const cacheControl = path.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache';
  return (name && (await fileResponse(folder, name, cacheControl))) || plainText(404, 'Not found');
}
