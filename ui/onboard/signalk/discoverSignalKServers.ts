import type { SignalKServerInfo } from '../../../common/signalKServer';
import { testSignalK } from './signalKEndpoint';

/** The ports that Signal K servers usually listen on. */
export const SIGNALK_PROBE_PORTS = [3000, 3443, 8375];

/** Returns the server at an address, or null if none responds. */
export async function probeSignalKServer(
  host: string,
  port: number,
  url = `http://${host}:${port}`,
): Promise<SignalKServerInfo | null> {
  const test = await testSignalK(url);
  return test.ok
    ? { name: test.serverName, host, port, url, version: test.version, addresses: [host] }
    : null;
}

/** The server that the page's own web server passes requests on to. Over https it is the only one that a page can reach. */
function probeOwnAddress(): Promise<SignalKServerInfo | null> {
  const { hostname, port, protocol, origin } = location;
  return probeSignalKServer(hostname, Number(port) || (protocol === 'https:' ? 443 : 80), origin);
}

/**
 * Looks for servers on the computer that served the page, and on this one. A page can't search the network. Its own address can be
 * one of those that are tried anyway.
 */
export async function discoverSignalKServers(): Promise<SignalKServerInfo[]> {
  const hosts = new Set(['localhost', '127.0.0.1', location.hostname].filter(Boolean));
  const probes = [...hosts].flatMap((host) =>
    SIGNALK_PROBE_PORTS.map((port) => probeSignalKServer(host, port)),
  );
  const servers = (await Promise.all([probeOwnAddress(), ...probes])).filter((server) => server !== null);
  return [...new Map(servers.map((server) => [server.url, server])).values()];
}
