import type { Host } from '../../localService';
import { TileServerManager } from './tileServerManager';

const servers = new WeakMap<Host, TileServerManager>();

/** The host's only tile server, shared by the services that have charts to show. */
export function tileServerOf(host: Host): TileServerManager {
  const { environment, settings } = host;
  const existing = servers.get(host);
  if (existing) return existing;
  const port = environment.portFor(8043);
  const server = new TileServerManager({ port, pageOrigin: environment.pageOrigin, settings });
  servers.set(host, server);
  return server;
}
