import type { Host } from '../../localService';
import { TileServerManager } from './tileServerManager';

const servers = new WeakMap<Host, TileServerManager>();

/** The one tile server, for all services that have charts to show. */
export function tileServerOf(host: Host): TileServerManager {
  const { environment, settings } = host;
  const known = servers.get(host);
  if (known) return known;
  const port = environment.portFor(8043);
  const server = new TileServerManager({ port, pageOrigin: environment.pageOrigin, settings });
  servers.set(host, server);
  return server;
}
