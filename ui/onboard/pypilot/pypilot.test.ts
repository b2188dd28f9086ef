import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';
import { FakeSocket } from '../signalk/socketForTests';
import { connectPypilot, normalizePypilotUrl } from './connectPypilot';
import {
  applyPypilotValue,
  emptyPypilotState,
  PYPILOT_WATCH_KEYS,
  parseServoFlags,
  pypilotCommands,
} from './pypilotState';
import { openPypilot, usePypilot } from './usePypilot';

beforeEach(() => {
  vi.useFakeTimers();
  FakeSocket.install();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const server = () => FakeSocket.opened.at(-1) as FakeSocket;

test.each([
  [' boat ', 'ws://boat:23322'],
  ['boat:8000', 'ws://boat:8000'],
  ['wss://boat/pilot/', 'wss://boat:23322/pilot'],
  ['ws://boat:80', 'ws://boat:23322'], // `URL` drops port 80, the default of ws://
  ['my boat', 'ws://my boat'], // not a valid address
])('the address "%s" is normalised to %s', (text, url) => expect(normalizePypilotUrl(text)).toBe(url));

test('in the desktop program the host relays the connection, unless the address begins with ws://', () => {
  vi.stubGlobal('desktopBridge', { isDesktop: true });
  vi.stubGlobal('location', { host: 'brivanta.localhost:8046' });
  const ignore = () => {};
  for (const address of ['boat', 'ws://boat']) connectPypilot(address, ignore, ignore).disconnect();
  expect(FakeSocket.opened.map(({ url }) => url)).toEqual([
    'ws://brivanta.localhost:8046/pypilot?address=boat%3A23322',
    'ws://boat:23322',
  ]);
});

test('each value is stored in its field, and ignored when its type is wrong', () => {
  const reports: Partial<Record<string, unknown>> = {
    'ap.enabled': 1,
    'ap.heading': '221',
    'ap.heading_command': 225,
    'ap.pilot.wind.PR': 0.4,
    'ap.pilot.wind.pr': 9,
    'ap.pilot.fuzzy.P': 9,
    constructor: 1,
  };
  const empty = emptyPypilotState();
  const state = Object.entries(reports).reduce(
    (current, [key, value]) => applyPypilotValue(current, key, value),
    empty,
  );
  expect(state).toEqual({
    ...empty,
    enabled: true,
    headingCommand: 225,
    gains: { ...empty.gains, wind: { ...empty.gains.wind, PR: 0.4 } },
  });
});

test('the autopilot is asked to report 40 values, among them the servo flags and all gains', () => {
  expect(PYPILOT_WATCH_KEYS).toHaveLength(40);
  expect(PYPILOT_WATCH_KEYS.slice(11, 14)).toEqual(['servo.motor_temp', 'servo.flags', 'imu.pitch']);
  expect(PYPILOT_WATCH_KEYS.slice(17, 20)).toEqual(['ap.pilot', 'ap.pilot.basic.P', 'ap.pilot.basic.I']);
});

test.each([
  ['SYNC ENGAGED FAULTPIN', ['faultPin', 'engaged']],
  ['NO_MOTOR', ['noMotor']],
  [17, ['overCurrent', 'engaged']], // as bits
  [null, []],
])('the servo flags %s mean %s', (value, raised) => {
  const flags = Object.entries(parseServoFlags(value));
  expect(flags.flatMap(([name, on]) => (on ? [name] : []))).toEqual(raised);
});

describe('a connected pypilot', () => {
  let close: () => void;
  const store = () => usePypilot.getState();

  beforeEach(() => {
    vi.stubGlobal('addEventListener', () => {});
    vi.stubGlobal('removeEventListener', () => {});
    stubStorage().set('brivanta-pypilot-endpoint', 'ws://boat');
    close = openPypilot();
    server().open();
    server().say({ 'ap.enabled': true, 'ap.heading': 220, 'ap.heading_command': 220 });
  });
  afterEach(() => close());

  test('a command is sent once, and completed when the autopilot reports its value', () => {
    store().setHeading(360);
    expect(store().lastCommand).toBe('PENDING');
    server().say({ 'ap.heading': 221 });
    expect(store().lastCommand).toBe('PENDING');
    server().say({ 'ap.heading_command': 0 });
    expect(store()).toMatchObject({ lastCommand: 'COMPLETED', data: { headingCommand: 0 } });
    expect(server().sent.slice(1)).toEqual([{ 'ap.heading_command': 360 }]);
  });

  test('a second heading command is completed by its own report, not by that of the first', () => {
    store().setHeading(230);
    expect(store().unconfirmedHeading).toBe(230);
    store().setHeading(220); // the value that was reported before both commands
    expect(store()).toMatchObject({ lastCommand: 'PENDING', unconfirmedHeading: 220 });
    server().say({ 'ap.heading_command': 230 });
    expect(store().lastCommand).toBe('PENDING');
    server().say({ 'ap.heading_command': 220 });
    expect(store()).toMatchObject({ lastCommand: 'COMPLETED', unconfirmedHeading: null });
  });

  test('after a lost connection no state is published until the autopilot reports whether it is enabled', () => {
    server().onclose?.();
    vi.advanceTimersByTime(5000);
    server().open();
    server().say({ 'ap.heading': 190 });
    expect(store()).toMatchObject({ status: 'connected', data: null });
    server().say({ 'ap.enabled': true });
    expect(store().data).toMatchObject({ enabled: true, heading: 190, headingCommand: null });
  });

  test('the heading of a failed compass is unknown', () => {
    server().say({ 'ap.heading': false, 'ap.tack.angle': false });
    expect(store().data).toMatchObject({ heading: null, tackAngle: 100 }); // the default angle
  });

  test('a command has failed if the autopilot keeps reporting, but hasn’t confirmed it after 5 s', () => {
    store().disable();
    vi.advanceTimersByTime(4000);
    server().say({ 'ap.heading': 221 });
    vi.advanceTimersByTime(1000);
    expect(store().lastCommand).toBe('FAILED');
    expect(store().status).toBe('connected');
  });

  test('a command without any response closes the connection, and is not sent again on the next connection', () => {
    store().disable();
    vi.advanceTimersByTime(5000);
    expect(store()).toMatchObject({ status: 'disconnected', lastCommand: 'FAILED' });
    store().disable();
    vi.advanceTimersByTime(5000);
    server().open();
    expect(server().sent).toEqual([{ watch: expect.objectContaining({ 'ap.enabled': true }) }]);
  });

  test('an autopilot that reports nothing for 30 s is reconnected', () => {
    vi.advanceTimersByTime(29_000);
    server().say({ 'ap.heading': 221 });
    vi.advanceTimersByTime(29_000);
    expect(store().status).toBe('connected');
    vi.advanceTimersByTime(6000);
    expect(FakeSocket.opened).toHaveLength(2);
  });
});

test('the commands are sent with the autopilot’s keys and values', () => {
  const sent: unknown[] = [];
  const commands = pypilotCommands((...command) => sent.push(command));
  commands.tack('port');
  commands.setGain('wind', 'PR', 0.2);
  commands.setMode('true wind');
  expect(sent).toEqual([
    ['ap.tack.direction', 'port'],
    ['ap.tack.state', 'begin'],
    ['ap.pilot.wind.PR', 0.2],
    ['ap.mode', 'true wind'],
  ]);
});
