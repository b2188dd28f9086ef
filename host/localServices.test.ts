/*
 * Runs fake services through a whole start and stop, then compares the calls that they wrote to
 * one shared log.
 */
import { setTimeout as pause } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';
import type { LocalService } from './localService';
import { startServices, stopServices } from './localServices';

test('services start in order and stop in reverse order, even if one of them fails', async () => {
  const log: string[] = [];
  const fail = vi.spyOn(console, 'error').mockImplementation(() => {});
  const service = (name: string, start: () => void | Promise<void> = () => {}): LocalService => ({
    lifecycle: {
      start: () => {
        log.push(`start ${name}`);
        return start();
      },
      stop: () => void log.push(`stop ${name}`),
    },
  });
  const broken = () => {
    throw new Error('No gas');
  };
  // With `autoStart` false, `startServices` skips it, but `stopServices` still calls its `stop`.
  // The cast is enough because starting reads nothing else of the entry.
  const onRequest = { ...service('camera'), panelEntry: { autoStart: false } as LocalService['panelEntry'] };
  const services = [service('tides', () => pause(5)), service('lamp', broken), onRequest, service('charts')];
  await startServices(services);
  await stopServices(services);
  expect(log).toEqual([
    'start tides',
    'start lamp',
    'start charts',
    'stop charts',
    'stop camera', // the sailor could have started it since
    'stop lamp',
    'stop tides',
  ]);
  // Just the lamp's start throws. `callEach` catches and logs that, so the charts still start.
  expect(fail).toHaveBeenCalledOnce();
});
