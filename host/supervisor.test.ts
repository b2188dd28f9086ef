import { setTimeout as pause } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';
import { Supervisor } from './supervisor';

class Lamp extends Supervisor {
  readonly log: string[] = [];
  fault: string | null = null;

  constructor() {
    super('lamp', { state: 'stopped', message: 'Lamp not lit' });
    this.onStatusChange(({ state, message }) => this.log.push(`${state}: ${message}`));
  }

  protected override async open() {
    this.log.push('open');
    await pause(5);
    if (this.fault) throw new Error(this.fault);
    return { message: 'Lamp lit', stop: () => void this.log.push('close') };
  }
}

test('runs one start at a time, and a second one only after a stop', async () => {
  const lamp = new Lamp();
  await Promise.all([lamp.start(), lamp.start()]);
  await lamp.start();
  await lamp.restart();
  expect(lamp.log).toEqual(
    ['open', 'running: Lamp lit', 'stopped: Stopped', 'close', 'open', 'running: Lamp lit'], // biome-ignore format: in order
  );
});

test('a failure ends up in the status, and the next start tries again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const lamp = new Lamp();
  lamp.fault = 'No gas';
  await lamp.start();
  const status = lamp.getStatus();
  expect(status).toEqual({ state: 'error', message: 'No gas' });
  status.state = 'running';
  lamp.fault = null;
  await lamp.start();
  expect(lamp.getStatus()).toEqual({ state: 'running', message: 'Lamp lit' });
});

test('a stop during the start leaves nothing open, and a start after it counts', async () => {
  const lamp = new Lamp();
  void lamp.start();
  await pause(1);
  const stopped = lamp.stop();
  expect(lamp.getStatus().state).toBe('stopped');
  const again = lamp.start();
  await stopped;
  await again;
  expect(lamp.log).toEqual(['open', 'stopped: Stopped', 'close', 'open', 'running: Lamp lit']);
});
