import { expect, test, vi } from 'vitest';

test('the error of a handler is reported, and all other handlers are called', async () => {
  // Leaflet inspects the browser when it is imported.
  const element = { style: {}, getContext: () => null, firstChild: null };
  vi.stubGlobal('navigator', { userAgent: '', platform: '' });
  vi.stubGlobal('document', { documentElement: element, createElement: () => element });
  vi.stubGlobal('window', { screen: {}, addEventListener() {}, removeEventListener() {} });
  const faults: unknown[] = [];
  vi.stubGlobal('reportError', (fault: unknown) => faults.push(fault));
  const { Evented } = await import('leaflet');
  const { isolateHandlers } = await import('./isolateHandlers');
  isolateHandlers();

  const heard: string[] = [];
  const chart = new (class Chart extends Evented {})();
  const sink = () => {
    throw new Error('Sunk');
  };
  const hear = ({ type }: { type: string }) => heard.push(type);
  chart.on('moveend', sink).on({ moveend: hear, zoomend: hear }).once('moveend', hear, {});
  chart.fire('moveend');
  expect(heard).toEqual(['moveend', 'moveend']);
  expect(faults).toHaveLength(1);
  chart.off('moveend', sink).off('zoomend');
  chart.fire('moveend').fire('zoomend');
  expect(heard).toHaveLength(3);
  expect(faults).toHaveLength(1);
});
