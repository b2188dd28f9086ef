import type { AddressInfo } from 'node:net';
import { answerRequest, type LoopbackServer, type Routes } from './loopbackServer';

/** For development: the page straight from its sources, at the same address, with the host's own routes. */
export async function startSourcePageServer(port: number, routes: Routes): Promise<LoopbackServer> {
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
            if (routes[path]) void answerRequest(routes, request, response);
            else next();
          });
        },
      },
    ],
  });
  await vite.listen();
  const address = vite.httpServer?.address() as AddressInfo;
  return { port: address.port, close: () => vite.close() };
}
