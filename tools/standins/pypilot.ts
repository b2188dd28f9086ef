import { once } from 'node:events';
import { createServer as createHttpServer } from 'node:http';
import { type AddressInfo, createServer, type Socket } from 'node:net';
import { WebSocketServer } from 'ws';

type Values = Record<string, unknown>;
type Tell = (values: Values) => void;

export interface PypilotStandIn {
  port: number;
  /** What it was last told or has measured, by its own names. */
  values: Values;
  /** From now on it neither reports nor obeys, though its connections stay open. */
  freeze(): void;
  close(): Promise<void>;
}

const REPORT_MS = 200;

/**
 * An autopilot that turns the boat to the course it is given. It speaks lines such as `ap.heading=221.5`, and to
 * whoever asks for a web socket the same as frames.
 */
export async function startPypilot(port = 0): Promise<PypilotStandIn> {
  const values: Values = {
    'ap.enabled': false,
    'ap.mode': 'compass',
    'ap.heading': 220,
    'ap.heading_command': 220,
    'ap.tack.state': 'none',
    'ap.tack.direction': 'port',
    'ap.tack.angle': 100,
    'ap.pilot': 'basic',
    'servo.voltage': 12.6,
    'servo.flags': 'SYNC',
    'imu.heel': 8,
    'imu.compass.calibration': true,
    'imu.compass.calibration.age': 3600,
    'ap.runtime': 0,
  };
  const watches = new Map<Tell, Set<string>>();
  const connections = new Set<Socket>();
  let frozen = false;

  const report = (changed: Values) => {
    Object.assign(values, changed);
    if (frozen) return;
    for (const [tell, watched] of watches) {
      const wanted = Object.entries(changed).filter(([name]) => watched.has(name));
      if (wanted.length) tell(Object.fromEntries(wanted));
    }
  };
  const hear = (tell: Tell, { watch, ...commands }: Values) => {
    if (frozen) return;
    if (watch) {
      const names = Object.keys(watch);
      watches.set(tell, new Set(names));
      tell(Object.fromEntries(names.filter((name) => name in values).map((name) => [name, values[name]])));
    }
    if (commands['ap.tack.state'] === 'begin') commands['ap.tack.state'] = 'tacking';
    report(commands);
  };

  const timer = setInterval(() => {
    const [heading, command] = [Number(values['ap.heading']), Number(values['ap.heading_command'])];
    const turn = values['ap.enabled']
      ? Math.max(-3, Math.min(3, ((command - heading + 540) % 360) - 180))
      : 0;
    report({ 'ap.heading': (heading + turn + 360) % 360 });
  }, REPORT_MS);

  const frames = createHttpServer();
  new WebSocketServer({ server: frames }).on('connection', (socket) => {
    const tell: Tell = (told) => socket.send(JSON.stringify(told));
    socket.on('message', (frame) => hear(tell, JSON.parse(String(frame))));
    socket.on('close', () => watches.delete(tell));
  });

  const speakLines = (socket: Socket, first: string) => {
    const tell: Tell = (told) => {
      for (const [name, value] of Object.entries(told)) socket.write(`${name}=${JSON.stringify(value)}\n`);
    };
    let rest = '';
    const read = (text: string) => {
      const lines = (rest + text).split('\n');
      rest = lines.pop() ?? '';
      for (const line of lines) {
        const at = line.indexOf('=');
        hear(tell, { [line.slice(0, at)]: JSON.parse(line.slice(at + 1)) });
      }
    };
    read(first);
    socket.on('data', (data) => read(String(data)));
    socket.on('close', () => watches.delete(tell));
  };

  const server = createServer((socket) => {
    connections.add(socket);
    socket.on('error', () => socket.destroy());
    socket.on('close', () => connections.delete(socket));
    socket.once('data', (first) => {
      if (!String(first).startsWith('GET ')) return speakLines(socket, String(first));
      socket.unshift(first);
      frames.emit('connection', socket);
    });
  });
  server.listen(port, '127.0.0.1');
  await once(server, 'listening');
  return {
    port: (server.address() as AddressInfo).port,
    values,
    freeze() {
      frozen = true;
    },
    async close() {
      clearInterval(timer);
      for (const connection of connections) connection.destroy();
      server.close();
      await once(server, 'close');
    },
  };
}
