import { once } from 'node:events';
import { createServer as createHttpServer } from 'node:http';
import { type AddressInfo, createServer, type Socket } from 'node:net';
import { type WebSocket, WebSocketServer } from 'ws';
import { normalizeAngle180, normalizeAngle360 } from '../../common/angles';

// Simulates a pypilot autopilot, for tests and `npm run standins`.

type Values = Record<string, unknown>;
type Send = (values: Values) => void;

export interface PypilotStandIn {
  port: number;
  /** Its current values, by pypilot's own names. */
  values: Values;
  /** The boat's magnetic heading. */
  heading(): number;
  /** Turns the boat to a magnetic heading, like a helmsman while the autopilot is off. */
  steerByHand(heading: number): void;
  /** From now on the compass is missing, and no heading is reported. */
  loseCompass(): void;
  /** Stops reporting and obeying while its connections stay open, like an autopilot that hangs. */
  freeze(): void;
  close(): Promise<void>;
}

const REPORT_MS = 200;

/** The boat's magnetic heading at the start. The autopilot still has the command of an earlier course. */
const STEERED_BY_HAND = 210;

/** What a client can't set. */
const READ_ONLY = /^(ap\.heading|ap\.runtime|imu\..*|servo\..*)$/;

/** The autopilot's values at the start. */
const INITIAL_VALUES: Values = {
  'ap.enabled': false,
  'ap.mode': 'compass',
  'ap.heading': STEERED_BY_HAND,
  'ap.heading_command': 30,
  'ap.tack.state': 'none',
  'ap.tack.direction': 'port',
  'ap.tack.angle': 100,
  'ap.pilot': 'basic',
  'ap.pilot.basic.P': 0.3,
  'ap.pilot.basic.I': 0,
  'ap.pilot.basic.D': 0.1,
  'ap.pilot.basic.DD': 0.08,
  'ap.pilot.basic.PR': 0.01,
  'ap.pilot.basic.FF': 0.6,
  'ap.pilot.wind.P': 0.25, // has no other gains
  'ap.pilot.wind.I': 0,
  'ap.pilot.wind.D': 0.1,
  'servo.voltage': 12.6,
  'servo.flags': 'SYNC',
  'imu.heel': 8,
  'imu.compass.calibration': true,
  'imu.compass.calibration.age': 3600,
  'ap.runtime': 0,
};

/** Magnetic directions from which the wind comes. At the start it is on the port side. */
const WIND_FROM: Partial<Record<string, number>> = { wind: 165, 'true wind': 150 };
/** Difference between the course by GPS and the magnetic heading. */
const GPS_OFFSET = 4;

/**
 * What a magnetic heading is in the autopilot's mode. In the wind modes it is the angle at which the wind comes from, to starboard
 * positive, which becomes smaller when the boat turns to starboard.
 */
function headingIn(mode: unknown, magnetic: number): number {
  const windFrom = WIND_FROM[String(mode)];
  if (windFrom !== undefined) return normalizeAngle180(windFrom - magnetic);
  return normalizeAngle360(mode === 'gps' ? magnetic + GPS_OFFSET : magnetic);
}

/** The magnetic heading for one in the autopilot's mode. */
function magneticHeading(mode: unknown, heading: number): number {
  const windFrom = WIND_FROM[String(mode)];
  if (windFrom !== undefined) return normalizeAngle360(windFrom - heading);
  return normalizeAngle360(mode === 'gps' ? heading - GPS_OFFSET : heading);
}

/** The autopilot itself: its values, the boat that it steers, and the clients that watch some of the values. */
class Autopilot {
  readonly values = { ...INITIAL_VALUES };
  isFrozen = false;
  hasCompass = true;
  /** The boat's magnetic heading. */
  heading = STEERED_BY_HAND;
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
    for (const [name, value] of Object.entries(commands)) {
      if (READ_ONLY.test(name)) send({ error: `${name} is not writable` });
      else this.obey(name, value);
    }
  }

  forget(send: Send) {
    this.watchedNames.delete(send);
  }

  /** While enabled, turns up to three degrees towards the commanded heading. */
  steer() {
    const turn = normalizeAngle180(this.commandedHeading() - this.heading);
    if (this.values['ap.enabled'])
      this.heading = normalizeAngle360(this.heading + Math.max(-3, Math.min(3, turn)));
    this.change(
      this.hasCompass
        ? { 'ap.heading': headingIn(this.values['ap.mode'], this.heading) }
        : { 'ap.runtime': this.values['ap.runtime'] },
    );
    const isTurning = this.values['ap.enabled'] && Math.abs(turn) > 5;
    if (this.values['ap.tack.state'] !== 'none' && !isTurning) this.change({ 'ap.tack.state': 'none' });
  }

  private commandedHeading() {
    return magneticHeading(this.values['ap.mode'], Number(this.values['ap.heading_command']));
  }

  private obey(name: string, value: unknown) {
    if (name === 'ap.mode') {
      // The boat keeps her course: the autopilot converts its command into one of the new mode.
      const heading = this.commandedHeading();
      this.change({ [name]: value });
      this.change({ 'ap.heading_command': headingIn(value, heading) });
    } else if (name === 'ap.heading_command') {
      const { 'ap.mode': mode } = this.values;
      this.change({ [name]: headingIn(mode, magneticHeading(mode, Number(value))) });
    } else if (name === 'ap.tack.state' && value === 'begin' && this.values['ap.enabled']) this.tack();
    else this.change({ [name]: value });
  }

  /** Begins to tack. By the wind the boat gets it at the same angle from the other side, whatever direction was chosen. */
  private tack() {
    const { 'ap.mode': mode, 'ap.heading_command': command, 'ap.tack.direction': direction } = this.values;
    const angle = Number(this.values['ap.tack.angle']) * (direction === 'port' ? -1 : 1);
    const isByWind = String(mode) in WIND_FROM;
    this.change({ 'ap.tack.state': 'tacking' });
    this.change({
      'ap.heading_command': isByWind ? -Number(command) : normalizeAngle360(Number(command) + angle),
    });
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
    heading: () => autopilot.heading,
    steerByHand(heading) {
      autopilot.heading = heading;
    },
    loseCompass() {
      autopilot.hasCompass = false;
    },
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
