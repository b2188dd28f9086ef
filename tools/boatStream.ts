import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { WebSocketServer } from 'ws';
import { radToDeg } from '../common/angles';
import { destinationPoint, type LatLng } from '../common/sphere';

/** Instrument values by their Signal K paths, in Signal K's units. */
type Readings = Record<string, unknown>;

export const DELTAS_PER_SECOND = 20;

/**
 * Starts a minimal Signal K server named "Bench" for benchmarks and manual tests. It sends the values from `readingsAt` twenty
 * times a second; that function gets the seconds since the start. Pass `clock` when the page runs on a simulated clock.
 */
export async function startBoatStream(
  readingsAt: (seconds: number) => Readings,
  { clock = Date.now, port = 0 } = {},
) {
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
  server.listen(port, '127.0.0.1');
  await once(server, 'listening');
  return { port: (server.address() as AddressInfo).port, close: () => server.close() };
}

const COURSE_RAD = 0.3;
const SPEED_MPS = 3;

/** Instrument values of a boat that has sailed from `start` for some seconds, at about 6 knots. */
export function sailingFrom({ lat, lng }: LatLng, seconds: number): Readings {
  const position = destinationPoint(lat, lng, radToDeg(COURSE_RAD), SPEED_MPS * seconds);
  return { ...sailing(position, seconds), 'navigation.courseOverGroundTrue': COURSE_RAD };
}

/** Instrument values of a boat under way. Her speed, angles and depth vary with the waves, over `seconds`. */
export function sailing({ lat, lng }: LatLng, seconds: number): Readings {
  const wave = Math.sin(seconds / 2);
  return {
    'navigation.position': { latitude: lat, longitude: lng },
    'navigation.speedOverGround': SPEED_MPS + wave,
    'navigation.headingTrue': COURSE_RAD + 0.1 * wave,
    'environment.wind.speedApparent': 8 + wave,
    'environment.wind.angleApparent': 0.7 + 0.1 * wave,
    'environment.depth.belowKeel': 12 + wave,
  };
}
