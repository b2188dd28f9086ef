import { lookup } from 'node:dns/promises';
import { isIPv4 } from 'node:net';
import { Bonjour, type Service } from 'bonjour-service';
import type { SignalKServerInfo } from '../../common/signalKServer';
import { type BridgeOf, bridgeEvent, bridgeMethod, type LocalService } from '../localService';

/** Finds Signal K servers on the boat's network. */
export const service = () => {
  const discovery = new SignalKDiscoveryManager();
  return {
    order: 160,
    lifecycle: discovery,
    bridge: {
      signalkDiscovery: {
        getServers: bridgeMethod('signalk-discovery:getServers', () => discovery.getServers()),
        /** Restarts the search with an empty list. */
        refresh: bridgeMethod('signalk-discovery:refresh', () => {
          discovery.start();
          return discovery.getServers();
        }),
        /** Sends the whole list whenever a server was found or lost. */
        onServersChanged: bridgeEvent<SignalKServerInfo[]>('signalk-discovery:changed', (emit) =>
          discovery.onServersChanged(emit),
        ),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}

/** DNS timeout. Many systems ask the internet even for names on the boat's own network. */
const LOOKUP_TIMEOUT_MS = 1000;

/** The question or its answer may get lost, and the computer may join the boat's network later. */
const ASK_AGAIN_MS = 10_000;

/** Listens for the announcements (mDNS) of Signal K servers. */
export class SignalKDiscoveryManager {
  private readonly listeners: ((servers: SignalKServerInfo[]) => void)[] = [];
  private servers = new Map<string, SignalKServerInfo>();
  private end = () => {};

  /** Starts a new search. The list stays empty on a network that blocks mDNS. */
  start(): void {
    this.stop();
    const servers = this.servers;
    const announced = new Map<string, Service>();
    const add = async (service: Service) => {
      announced.set(service.name, service);
      const server = await describe(service);
      // During the lookup the server may have gone or changed, or the search ended.
      if (announced.get(service.name) !== service || this.servers !== servers) return;
      servers.set(service.name, server);
      this.notify();
    };
    const remove = ({ name }: Service) => {
      announced.delete(name);
      if (servers.delete(name)) this.notify();
    };
    try {
      const bonjour = new Bonjour({}, (error: Error) => {
        console.warn(`[signalk-discovery] ${error.message}`);
      });
      const browser = bonjour.find({ type: 'signalk-http' });
      const asking = setInterval(() => browser.update(), ASK_AGAIN_MS).unref();
      this.end = () => {
        clearInterval(asking);
        bonjour.destroy();
      };
      for (const event of ['up', 'srv-update', 'txt-update'] as const) {
        browser.on(event, (service: Service) => void add(service));
      }
      browser.on('down', remove);
    } catch (error) {
      console.warn(`[signalk-discovery] ${(error as Error).message}`);
    }
  }

  /** Ends the search and clears the list, without notifying the listeners. */
  stop(): void {
    this.end();
    this.end = () => {};
    this.servers = new Map();
  }

  getServers(): SignalKServerInfo[] {
    return [...this.servers.values()];
  }

  onServersChanged(callback: (servers: SignalKServerInfo[]) => void): void {
    this.listeners.push(callback);
  }

  private notify(): void {
    const servers = this.getServers();
    for (const listener of this.listeners) listener(servers);
  }
}

async function describe(service: Service): Promise<SignalKServerInfo> {
  const { name, host, port, txt, addresses = [], referer } = service;
  // A server on several networks announces an address for each. The sender of the announcement is surely reachable.
  const senderAddress = referer && addresses.includes(referer.address) ? [referer.address] : [];
  const address = [...senderAddress, ...addresses].find(isIPv4);
  const reachable = (await canBeLookedUp(host)) ? host : (address ?? host);
  return { name, host, port, url: `http://${reachable}:${port}`, version: txt?.swvers, addresses };
}

async function canBeLookedUp(host: string): Promise<boolean> {
  const timeout = new Promise<boolean>((resolve) => setTimeout(resolve, LOOKUP_TIMEOUT_MS, false).unref());
  const canBeResolved = lookup(host).then(
    () => true,
    () => false,
  );
  return Promise.race([canBeResolved, timeout]);
}
