/*
 * Runs the patched Leaflet event methods on a bare `Evented` subclass with browser globals
 * stubbed, then counts received events and reported errors before and after `off`.
 */
import { expect, test, vi } from 'vitest';

test('the error of a handler is reported, and all other handlers are called', async () => {
  // Leaflet inspects the browser when it is imported.
  const element = { style: {}, getContext: () => null, firstChild: null };
  vi.stubGlobal('navigator', { userAgent: '', platform: '' });
  vi.stubGlobal('document', { documentElement: element, createElement: () => element });
  vi.stubGlobal('window', { screen: {}, addEventListener() {}, removeEventListener() {} });
  const faults: unknown[] = [];
  vi.stubGlobal('reportError', (fault: unknown) => faults.push(fault));
  // Imported here, since static imports would run before the stubs are set.
  const { Evented } = await import('leaflet');
  const { isolateHandlers } = await import('./isolateHandlers');
  isolateHandlers();

  const receivedEvents: string[] = [];
  const chart = new (class Chart extends Evented {})();
  const throwError = () => {
    throw new Error('Sunk');
  };
  const receive = ({ type }: { type: string }) => receivedEvents.push(type);
  // The separate context `{}` keeps Leaflet from dropping the second `receive` as a duplicate.
  chart.on('moveend', throwError).on({ moveend: receive, zoomend: receive }).once('moveend', receive, {});
  chart.fire('moveend');
  expect(receivedEvents).toEqual(['moveend', 'moveend']);
  expect(faults).toHaveLength(1);
  // Removing `throwError` works only if `off` finds the same cached wrapper that `on` registered.
  chart.off('moveend', throwError).off('zoomend');
  chart.fire('moveend').fire('zoomend');
  expect(receivedEvents).toHaveLength(3); // one more: the handler added by `once` is gone
  expect(faults).toHaveLength(1);
});
