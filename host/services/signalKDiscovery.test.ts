/*
 * Checks that the search for servers repeats its question, with a fake mDNS browser and a fake
 * clock.
 */
import { EventEmitter } from 'node:events';
import { expect, onTestFinished, test, vi } from 'vitest';
import { SignalKDiscoveryManager } from './signalKDiscovery';

const server = { name: 'Gulliver', host: '127.0.0.1', port: 3000 };

// Vitest moves this call above the imports, so `server` may only be read later, when `update`
// runs.
vi.mock('bonjour-service', () => ({
  /** The first question gets lost. The server answers every later one. */
  Bonjour: class {
    find() {
      const browser = new EventEmitter();
      return Object.assign(browser, { update: () => browser.emit('up', server) });
    }
    destroy() {}
  },
}));

test('a Signal K server that didn’t hear the first question is found by the next one', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const discovery = new SignalKDiscoveryManager();
  onTestFinished(() => discovery.stop());
  discovery.start();
  expect(discovery.getServers()).toEqual([]);
  // This reaches the first repeat of the question. The host is an IP address, so its lookup needs
  // no DNS and finishes within this step.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(discovery.getServers()).toEqual([expect.objectContaining(server)]);
});
