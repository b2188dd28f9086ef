import type { SignalKServerInfo } from '../../../common/signalKServer';
import { testSignalK } from './signalKEndpoint';

/** The ports that Signal K servers usually listen on. */
export const SIGNALK_PROBE_PORTS = [3000, 3443, 8375];

/** Returns the server at an address, or null if none responds. */
export async function probeSignalKServer(host: string, port: number): Promise<SignalKServerInfo | null> {
  const url = `http://${host}:${port}`;
  const test = await testSignalK(url);
  return test.ok
    ? { name: test.serverName, host, port, url, version: test.version, addresses: [host] }
    : null;
}

/** Looks for servers on this computer and on the one that served the page. A page can't search the network. */
export async function discoverSignalKServers(): Promise<SignalKServerInfo[]> {
  const hosts = new Set(['localhost', '127.0.0.1', location.hostname].filter(Boolean));
  const probes = [...hosts].flatMap((host) =>
    SIGNALK_PROBE_PORTS.map((port) => probeSignalKServer(host, port)),
  );
  return (await Promise.all(probes)).filter((server) => server !== null);
}
