import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { WebSocketServer } from 'ws';
import type { LatLng } from '../common/sphere';

/** By their paths, in the units of Signal K. */
type Readings = Record<string, unknown>;

export const DELTAS_PER_SECOND = 20;

/**
 * Starts a server of instruments named "Bench" that sends all of `readingsAt`, which gets the seconds since the start,
 * twenty times a second. `clock` is for a page whose clock isn't this computer's.
 */
export async function startBoatStream(readingsAt: (seconds: number) => Readings, clock = Date.now) {
  const server = createServer((_, response) => response.writeHead(503).end());
  server.on('request', (request) => request.resume());
  const sockets = new WebSocketServer({ server });
  const startedAt = clock();
  const timestamp = () => new Date(clock()).toISOString();
  sockets.on('connection', (socket) => {
    socket.send(JSON.stringify({ name: 'Bench', version: '2', roles: ['main'], timestamp: timestamp() }));
    const timer = setInterval(() => {
      const readings = Object.entries(readingsAt((clock() - startedAt) / 1000));
      const values = readings.map(([path, value]) => ({ path, value }));
      socket.send(JSON.stringify({ updates: [{ $source: 'bench', timestamp: timestamp(), values }] }));
    }, 1000 / DELTAS_PER_SECOND);
    socket.on('close', () => clearInterval(timer));
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  return { port: (server.address() as AddressInfo).port, close: () => server.close() };
}

/** What the instruments of a boat under way say, all of it new each time. */
export function sailing({ lat, lng }: LatLng, seconds: number): Readings {
  const wave = Math.sin(seconds / 2);
  return {
    'navigation.position': { latitude: lat, longitude: lng },
    'navigation.speedOverGround': 3 + wave,
    'navigation.headingTrue': 0.3 + 0.1 * wave,
    'environment.wind.speedApparent': 8 + wave,
    'environment.wind.angleApparent': 0.7 + 0.1 * wave,
    'environment.depth.belowKeel': 12 + wave,
  };
}
