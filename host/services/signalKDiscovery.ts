import { lookup } from 'node:dns/promises';
import { isIPv4 } from 'node:net';
import { Bonjour, type Service } from 'bonjour-service';
import type { SignalKServerInfo } from '../../common/signalKServer';
import { type BridgeOf, type LocalService, news, question } from '../localService';

/** Finds the boat's own server. */
export const service = () => {
  const discovery = new SignalKDiscoveryManager();
  return {
    order: 160,
    runs: discovery,
    bridge: {
      signalkDiscovery: {
        getServers: question('signalk-discovery:getServers', () => discovery.getServers()),
        /** Searches anew, from an empty list. */
        refresh: question('signalk-discovery:refresh', () => {
          discovery.start();
          return discovery.getServers();
        }),
        /** All servers, whenever one was found or lost. */
        onServersChanged: news<SignalKServerInfo[]>('signalk-discovery:changed', (tell) =>
          discovery.onServersChanged(tell),
        ),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}

/** The most time for looking up a host name. Many systems ask the internet even for names on the boat's own network. */
const LOOKUP_MS = 1000;

/** Listens for Signal K servers that announce themselves on the boat's network. */
export class SignalKDiscoveryManager {
  private readonly listeners: ((servers: SignalKServerInfo[]) => void)[] = [];
  private servers = new Map<string, SignalKServerInfo>();
  private end = () => {};

  /** On a network that blocks such announcements the list stays empty. */
  start(): void {
    this.stop();
    const servers = this.servers;
    const announced = new Map<string, Service>();
    const keep = async (service: Service) => {
      announced.set(service.name, service);
      const server = await describe(service);
      // While its name was looked up it may have gone or changed, or the search has ended.
      if (announced.get(service.name) !== service || this.servers !== servers) return;
      servers.set(service.name, server);
      this.tell();
    };
    const drop = ({ name }: Service) => {
      announced.delete(name);
      if (servers.delete(name)) this.tell();
    };
    try {
      const bonjour = new Bonjour({}, (error: Error) => {
        console.warn(`[signalk-discovery] ${error.message}`);
      });
      this.end = () => bonjour.destroy();
      const browser = bonjour.find({ type: 'signalk-http' });
      for (const event of ['up', 'srv-update', 'txt-update'] as const) {
        browser.on(event, (service: Service) => void keep(service));
      }
      browser.on('down', drop);
    } catch (error) {
      console.warn(`[signalk-discovery] ${(error as Error).message}`);
    }
  }

  /** Also forgets all servers; listeners aren't told. */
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

  private tell(): void {
    const servers = this.getServers();
    for (const listener of this.listeners) listener(servers);
  }
}

async function describe(service: Service): Promise<SignalKServerInfo> {
  const { name, host, port, txt, addresses = [], referer } = service;
  // A server on several networks announces an address on each. The one that the announcement came from can be reached.
  const heard = referer && addresses.includes(referer.address) ? [referer.address] : [];
  const address = [...heard, ...addresses].find(isIPv4);
  const reachable = (await canBeLookedUp(host)) ? host : (address ?? host);
  return { name, host, port, url: `http://${reachable}:${port}`, version: txt?.swvers, addresses };
}

async function canBeLookedUp(host: string): Promise<boolean> {
  const patience = new Promise<boolean>((resolve) => setTimeout(resolve, LOOKUP_MS, false).unref());
  const found = lookup(host).then(
    () => true,
    () => false,
  );
  return Promise.race([found, patience]);
}
