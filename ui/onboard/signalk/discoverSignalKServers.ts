import type { SignalKServerInfo } from '../../../common/signalKServer';
import { testSignalK } from './signalKEndpoint';

/** Where Signal K servers usually listen. */
export const SIGNALK_PROBE_PORTS = [3000, 3443, 8375];

export async function probeSignalKServer(host: string, port: number): Promise<SignalKServerInfo | null> {
  const url = `http://${host}:${port}`;
  const test = await testSignalK(url);
  return test.ok
    ? { name: test.serverName, host, port, url, version: test.version, addresses: [host] }
    : null;
}

/** Asks this computer, and the one that the page came from, since a page can't listen to the network. */
export async function discoverSignalKServers(): Promise<SignalKServerInfo[]> {
  const hosts = new Set(['localhost', '127.0.0.1', location.hostname].filter(Boolean));
  const probes = [...hosts].flatMap((host) =>
    SIGNALK_PROBE_PORTS.map((port) => probeSignalKServer(host, port)),
  );
  return (await Promise.all(probes)).filter((server) => server !== null);
}
