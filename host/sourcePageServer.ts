import type { AddressInfo } from 'node:net';
import {
  answerRequest,
  answerUpgrade,
  type LoopbackServer,
  type Routes,
  routeFor,
  type Upgrades,
} from './loopbackServer';

/** For development: the page straight from its sources, at the same address, with the host's own routes. */
export async function startSourcePageServer(
  port: number,
  routes: Routes,
  upgrades: Upgrades,
): Promise<LoopbackServer> {
  const { createServer } = await import('vite');
  const vite = await createServer({
    configFile: 'vite.config.ts',
    server: { host: '127.0.0.1', port, strictPort: true },
    plugins: [
      {
        name: 'host-routes',
        configureServer: ({ middlewares }) => {
          middlewares.use((request, response, next) => {
            const path = request.url?.split('?')[0] ?? '';
            if (routeFor(routes, path)) void answerRequest(routes, request, response);
            else next();
          });
        },
      },
    ],
  });
  await vite.listen();
  // Vite has web sockets of its own on this server, and leaves the others alone.
  vite.httpServer?.on('upgrade', (request, connection, head) => {
    answerUpgrade(upgrades, request, connection, head);
  });
  const address = vite.httpServer?.address() as AddressInfo;
  return { port: address.port, close: () => vite.close() };
}
