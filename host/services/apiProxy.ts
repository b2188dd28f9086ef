import { proxyHandler, startApiProxy, stopApiProxy } from '../apiProxy';
import { type BridgeOf, bridgeMethod, type Host, type LocalService } from '../localService';

/** Runs the caching proxy through which the page sends its requests to the outside services. */
export const service = ({ environment, outsideServices }: Host) => {
  const { userDataFolder, pageOrigin } = environment;
  const options = { services: outsideServices, userDataFolder, pageOrigin };
  let port: number | null = null;
  return {
    order: 60,
    beforeWindow: true,
    lifecycle: {
      async start() {
        port = await startApiProxy(environment.portFor(8082), options);
      },
      stop: stopApiProxy,
    },
    /** For the page in a plain browser, which doesn't know the proxy's port. */
    routes: { '/api/': proxyHandler(options) },
    bridge: {
      /** Null when the proxy found no free port. The page then sends its requests to the services directly. */
      getProxyPort: bridgeMethod('proxy:getPort', () => port),
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
