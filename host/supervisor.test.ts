/*
 * Tests the supervisor with two subclasses: one that just logs its events, to check their exact
 * order, and one that runs a real Node program, to check crashes and restarts. The tests drive
 * them by `start`, `stop` and `restart` and read the outcome from the log or the status.
 */
import { setTimeout as pause } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';
import { openServerProgram } from './childProgram';
import { freePort } from './ports';
import { Supervisor } from './supervisor';

/** A service that logs when it is opened and closed, and fails on request. */
class Lamp extends Supervisor {
  readonly log: string[] = [];
  fault: string | null = null;

  constructor() {
    super('lamp', { state: 'stopped', message: 'Lamp not lit' });
    // A message is a text or a pair of texts; this takes the text itself or the first of the pair.
    this.onStatusChange(({ state, message }) => this.log.push(`${state}: ${[message].flat()[0]}`));
  }

  protected override async open() {
    this.log.push('open');
    // Leaves time for a stop to arrive while the service is still opening.
    await pause(5);
    if (this.fault) throw new Error(this.fault);
    return { message: 'Lamp lit', stop: () => void this.log.push('close') };
  }
}

test('a service has one start at a time, and starts again only after a stop', async () => {
  const lamp = new Lamp();
  // The second call joins the start in progress, and the one after it finds the service running,
  // so there is one `open` until the restart.
  await Promise.all([lamp.start(), lamp.start()]);
  await lamp.start();
  await lamp.restart();
  expect(lamp.log).toEqual(
    ['open', 'running: Lamp lit', 'stopped: Stopped', 'close', 'open', 'running: Lamp lit'], // biome-ignore format: a list of events
  );
});

test('a failure ends up in the status, and the next start tries again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const lamp = new Lamp();
  lamp.fault = 'No gas';
  await lamp.start();
  const status = lamp.getStatus();
  expect(status).toEqual({ state: 'error', message: ['No gas', 'No gas'] });
  status.state = 'running'; // changes only this copy
  lamp.fault = null;
  await lamp.start();
  expect(lamp.getStatus()).toEqual({ state: 'running', message: 'Lamp lit' });
});

test('a stop during the start leaves nothing open, and a start right after it succeeds', async () => {
  const lamp = new Lamp();
  void lamp.start();
  // Lets the start get as far as `open`, which then still has some milliseconds to go. Without
  // this pause the stop would come first and `open` would not be called.
  await pause(1);
  const stopped = lamp.stop();
  expect(lamp.getStatus().state).toBe('stopped');
  // The cancelled start is still in progress, so this one waits for it to end and then begins
  // anew.
  const again = lamp.start();
  await stopped;
  await again;
  expect(lamp.log).toEqual(['open', 'stopped: Stopped', 'close', 'open', 'running: Lamp lit']);
});

/** A server program that exits when it gets the request "/die". */
const TIDES = `require('http').createServer((request, response) => {
  if (request.url === '/die') process.exit(7);
  response.end(String(process.pid));
}).listen(process.argv[1], '127.0.0.1')`;

class Tides extends Supervisor {
  readonly port: number;
  /**
   * Can be replaced between starts, because `open` reads it each time.
   */
  program = TIDES;
  /**
   * The pause grows with each restart: 10, 20, then 30 ms.
   */
  protected override restartPauseMs = 10;

  constructor(port: number) {
    super('tides', { state: 'stopped', message: 'Not started' });
    this.port = port;
  }

  ask = async (path = '/') => (await fetch(`http://127.0.0.1:${this.port}${path}`)).text();

  protected override async open(signal: AbortSignal) {
    // With `-e` there is no script path, so the port becomes `process.argv[1]` in the program.
    const args = ['-e', this.program, String(this.port)];
    const ask = () => this.ask();
    const server = { command: process.execPath, args, name: 'tides', ask, startTimeoutMs: 60_000 };
    const { result, ...program } = await openServerProgram(server, signal);
    // The program's answer, its process id, becomes the status message, by which the test tells
    // one run from the next.
    return { message: result, ...program };
  }
}

test('a program that crashes is restarted three times, then counts as failed; `stop` always ends it', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const tides = new Tides(await freePort());
  await tides.start();
  const first = String(tides.getStatus().message);
  // The program exits without answering, so the request fails.
  await tides.ask('/die').catch(() => {});
  await vi.waitFor(() => {
    expect(tides.getStatus()).toEqual({ state: 'running', message: expect.not.stringContaining(first) });
  });
  const second = tides.getStatus().message;
  await tides.stop();
  // Signal 0 sends nothing and just checks that the process exists; `ESRCH` means that it doesn't.
  expect(() => process.kill(Number(second), 0)).toThrow('ESRCH');
  // Longer than any of the restart pauses, so an unwanted restart would show in the state.
  await pause(50);
  expect(tides.getStatus().state).toBe('stopped');

  let starts = 0;
  tides.onStatusChange(({ state }) => {
    if (state === 'starting') starts++;
  });
  tides.program = 'process.exit(7)';
  await tides.start();
  expect(tides.getStatus()).toEqual({
    state: 'error',
    message: ['exited unexpectedly (code 7)', 'arrêt inattendu (code 7)'],
  });
  // Four runs in all: the first and three restarts, each restart announced by "starting". The
  // fourth exit finds the count at its limit and gives "error".
  expect(starts).toBe(3);
});
