import { once } from 'node:events';
import { createServer as createHttpServer } from 'node:http';
import { type AddressInfo, createServer, type Socket } from 'node:net';
import { type WebSocket, WebSocketServer } from 'ws';

// Simulates a pypilot autopilot, for tests and `npm run standins`.

type Values = Record<string, unknown>;
type Send = (values: Values) => void;

export interface PypilotStandIn {
  port: number;
  /** Its current values, by pypilot's own names. */
  values: Values;
  /** Stops reporting and obeying while its connections stay open, like an autopilot that hangs. */
  freeze(): void;
  close(): Promise<void>;
}

const REPORT_MS = 200;

/** The autopilot's values at the start. */
const INITIAL_VALUES: Values = {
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

/** The autopilot itself: its values, and the clients that watch some of them. */
class Autopilot {
  readonly values = { ...INITIAL_VALUES };
  isFrozen = false;
  private readonly watchedNames = new Map<Send, Set<string>>();

  /** Handles a client's message: commands, and under `watch` the names of the values that it wants to be sent. */
  receive(send: Send, { watch, ...commands }: Values) {
    if (this.isFrozen) return;
    if (watch) {
      const names = Object.keys(watch);
      this.watchedNames.set(send, new Set(names));
      const knownNames = names.filter((name) => name in this.values);
      send(Object.fromEntries(knownNames.map((name) => [name, this.values[name]])));
    }
    if (commands['ap.tack.state'] === 'begin') commands['ap.tack.state'] = 'tacking';
    this.change(commands);
  }

  forget(send: Send) {
    this.watchedNames.delete(send);
  }

  /** Turns up to three degrees towards the commanded heading. */
  steer() {
    const heading = Number(this.values['ap.heading']);
    const command = Number(this.values['ap.heading_command']);
    const turn = this.values['ap.enabled']
      ? Math.max(-3, Math.min(3, ((command - heading + 540) % 360) - 180))
      : 0;
    this.change({ 'ap.heading': (heading + turn + 360) % 360 });
  }

  /** Sets values and sends them to the clients that watch them. */
  private change(changes: Values) {
    Object.assign(this.values, changes);
    if (this.isFrozen) return;
    for (const [send, names] of this.watchedNames) {
      const watched = Object.entries(changes).filter(([name]) => names.has(name));
      if (watched.length) send(Object.fromEntries(watched));
    }
  }
}

/** Connects a client that speaks lines such as `ap.heading=221.5`. `first` is the data that it has already sent. */
function serveLines(autopilot: Autopilot, socket: Socket, first: string) {
  const send: Send = (values) => {
    for (const [name, value] of Object.entries(values)) socket.write(`${name}=${JSON.stringify(value)}\n`);
  };
  let unfinishedLine = '';
  const read = (text: string) => {
    const lines = (unfinishedLine + text).split('\n');
    unfinishedLine = lines.pop() ?? '';
    for (const line of lines) {
      const equals = line.indexOf('=');
      autopilot.receive(send, { [line.slice(0, equals)]: JSON.parse(line.slice(equals + 1)) });
    }
  };
  read(first);
  socket.on('data', (data) => read(String(data)));
  socket.on('close', () => autopilot.forget(send));
}

/** Connects a client that speaks JSON over a WebSocket. */
function serveFrames(autopilot: Autopilot, socket: WebSocket) {
  const send: Send = (values) => socket.send(JSON.stringify(values));
  socket.on('message', (frame) => autopilot.receive(send, JSON.parse(String(frame))));
  socket.on('close', () => autopilot.forget(send));
}

/** Starts a simulated autopilot. Like the real one it accepts lines and WebSockets on the same port. */
export async function startPypilot(port = 0): Promise<PypilotStandIn> {
  const autopilot = new Autopilot();
  const timer = setInterval(() => autopilot.steer(), REPORT_MS);
  const frameServer = createHttpServer();
  new WebSocketServer({ server: frameServer }).on('connection', (socket) => serveFrames(autopilot, socket));

  const connections = new Set<Socket>();
  const server = createServer((socket) => {
    connections.add(socket);
    socket.on('error', () => socket.destroy());
    socket.on('close', () => connections.delete(socket));
    socket.once('data', (first) => {
      if (!String(first).startsWith('GET ')) return serveLines(autopilot, socket, String(first));
      socket.unshift(first);
      frameServer.emit('connection', socket);
    });
  });
  server.listen(port, '127.0.0.1');
  await once(server, 'listening');
  return {
    port: (server.address() as AddressInfo).port,
    values: autopilot.values,
    freeze() {
      autopilot.isFrozen = true;
    },
    async close() {
      clearInterval(timer);
      for (const connection of connections) connection.destroy();
      server.close();
      await once(server, 'close');
    },
  };
}
