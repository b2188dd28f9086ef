import type { AddressInfo } from 'node:net';
import {
  answerRequest,
  answerUpgrade,
  type LoopbackServer,
  type Routes,
  routeFor,
  type Upgrades,
} from './loopbackServer';

/** Vite's development server for the page, at the page's usual address and with the host's own routes. */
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
  // Vite listens here too, but only for its own web sockets.
  vite.httpServer?.on('upgrade', (request, connection, head) => {
    answerUpgrade(upgrades, request, connection, head);
  });
  const address = vite.httpServer?.address() as AddressInfo;
  return { port: address.port, close: () => vite.close() };
}
