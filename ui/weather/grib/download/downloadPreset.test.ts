import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { airAt, seaAt } from '../../../../tools/standins/atmosphere';
import type { StandInServer } from '../../../../tools/standins/server';
import { openPageWithStandins } from '../../../../tools/standins/testPage';
import { type GribFile, gribBounds, gribNodeAt, gribStepValidTimeMs } from '../decode/gribFile';
import { parseGrib2 } from '../decode/parseGrib2';

// Decodes in the test's own thread, because Node has no global `Worker` like a browser's. The
// signal is ignored here, and impossible values aren't removed as they are in the real worker.
vi.mock('../decode/parseGribClient', () => ({
  parseGribInWorker: async (data: Blob, name: string) =>
    parseGrib2(new Uint8Array(await data.arrayBuffer()), name),
}));

let standins: StandInServer;
/**
 * Assigned in `beforeEach` and not imported at the top, because each test needs the instances
 * loaded after the reset.
 */
let downloadPreset: typeof import('./downloadPreset')['downloadPreset'];
let presets: typeof import('./gribDownloadPresets')['GRIB_DOWNLOAD_PRESETS'];

beforeEach(async () => {
  vi.resetModules();
  // Months count from 0, so this is 20 December 2026, 11:30 UTC. Only `Date` is faked: with faked
  // timers, pauses and timeouts would wait forever.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 11, 20, 11, 30) });
  standins = await openPageWithStandins();
  // In the program the host forwards these requests to the services.
  const pageFetch = globalThis.fetch;
  vi.stubGlobal('fetch', (address: string, options?: RequestInit) =>
    pageFetch(address.replace(/^\/api\//, `${standins.address}/`), options),
  );
  ({ downloadPreset } = await import('./downloadPreset'));
  ({ GRIB_DOWNLOAD_PRESETS: presets } = await import('./gribDownloadPresets'));
});
afterEach(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  await standins.close();
});

const greenwich = { south: 48, west: -3, north: 50.5, east: 1 };
/**
 * East is 184 and not -176, so that it stays greater than west across 180 degrees.
 */
const fiji = { south: -20, west: 177, north: -14, east: 184 };

const download = (id: string, bounds = greenwich, signal = new AbortController().signal) => {
  const preset = presets.find((p) => p.id === id);
  if (!preset) throw new Error(id);
  return downloadPreset(preset, bounds, () => {}, signal);
};

/** The largest differences from the stand-ins' weather in the first two steps, and the numbers of nodes with waves. */
function differences(file: GribFile) {
  let wind = 0;
  let waves = 0;
  let withWaves = 0;
  let onLand = 0;
  for (const step of file.timeSteps.slice(0, 2)) {
    for (let i = 0; i < step.grid.rows * step.grid.columns; i++) {
      const node = gribNodeAt(step, Math.floor(i / step.grid.columns), i % step.grid.columns);
      const time = gribStepValidTimeMs(step);
      const sea = seaAt(node.lat, node.lng, time);
      // A node without wind counts as 99 knots, so that missing values fail the test instead of
      // passing as a small difference.
      wind = Math.max(wind, Math.abs((node.windSpeed ?? 99) - airAt(node.lat, node.lng, time).windKn));
      if (node.waveHeight === undefined) continue;
      withWaves++;
      if (sea) waves = Math.max(waves, Math.abs(node.waveHeight - sea.waveM));
      else onLand++;
    }
  }
  return { wind, waves, withWaves, onLand };
}

test('GFS has wind and waves at the right places across Greenwich, and no waves on land', async () => {
  const { file, missingHours } = await download('quick');
  expect(file.filename).toBe('GFS+Wave 20261220 06Z (NOAA)');
  expect(missingHours).toEqual([]);
  expect(file.timeSteps.map((step) => step.forecastHour)).toEqual([0, 6, 12, 24, 48, 72]);
  expect(file.timeSteps.map(gribBounds)[0]).toEqual({ ...greenwich, north: 50 }); // a grid of whole degrees
  expect(file.timeSteps[0]?.fields.swellHeight).toBeDefined();
  const { wind, waves, withWaves, onLand } = differences(file);
  // Compared as one list, so that a failure shows all four results. `withWaves` guards against a
  // file without waves, for which the other checks on waves would pass.
  expect([wind < 0.1, waves < 0.1, withWaves > 5, onLand]).toEqual([true, true, true, 0]);
});

test('the ECMWF forecast is read across 180 degrees, from the newest published model run', async () => {
  const { file, missingHours } = await download('ecmwf-od-offshore', fiji);
  // At 11:30 UTC the model run of 06:00 isn't published yet, so the newest one is that of 00:00.
  expect(file.filename).toBe('ECMWF IFS 20261220 00Z (Open Data)');
  expect(missingHours).toEqual([]);
  // Multiples of 3 degrees inside the requested area: -18 and -15 fit between -20 and -14, and 177
  // to 183 between 177 and 184.
  expect(gribBounds(file.timeSteps[0] as never)).toEqual({ south: -18, west: 177, north: -15, east: 183 });
  // Gusts are the maximum since the previous hour of the forecast, so the first hour has none.
  expect(file.timeSteps.map((step) => Boolean(step.fields.windGust))).toEqual([
    false,
    ...Array(7).fill(true),
  ]);
  expect(differences(file).wind).toBeLessThan(0.1);
});

test('hours that the server fails to send are reported as missing', async () => {
  const preset = presets.find((p) => p.id === 'ecmwf-od-coastal') as never;
  let steps = 0;
  const onProgress = () => {
    // The index of the third hour is refused twice.
    if (++steps === 3) standins.setFaults({ ecmwf: { status: 401, times: 2 } });
  };
  const { file, missingHours } = await downloadPreset(
    preset,
    greenwich,
    onProgress,
    new AbortController().signal,
  );
  expect(missingHours).toEqual([6]);
  expect(file.timeSteps).toHaveLength(7);
});

test('an error page in place of a file is reported as an error', async () => {
  // With status 200 the answer looks like a success, so the failure has to be found in the
  // content.
  standins.setFaults({ nomads: { status: 200 } });
  await expect(download('quick')).rejects.toThrow(
    'No GRIB data available from NOAA NOMADS — all recent GFS runs failed. Last error: NOAA NOMADS',
  );
});

test.each(['quick', 'ecmwf-od-coastal'])(
  'without a connection the download "%s" fails soon and says why',
  async (id) => {
    standins.setFaults({ all: { cut: true } });
    await expect(download(id)).rejects.toThrow(/^No connection to /);
    // Few requests show that the download gives up at once instead of trying every hour or older
    // run.
    expect(standins.requests.length).toBeLessThan(5);
  },
);

test('requests to the GFS server are made one at a time, with the required pause', async () => {
  // Has to come after the import in `beforeEach`, without another reset, to get the same service
  // object that `downloadPreset` uses.
  const { service } = await import('../../../core/net/services');
  service('nomads').pauseMs = 40;
  const started = performance.now();
  await download('quick');
  // Twelve requests have eleven pauses between them, at least 440 ms. `performance.now` still
  // runs, as only `Date` is faked.
  expect(performance.now() - started).toBeGreaterThan(11 * 40); // wind and waves of six hours: 12 requests
});

test('a cancelled download rejects', async () => {
  const cancel = new AbortController();
  const preset = presets.find((p) => p.id === 'ecmwf-od-coastal') as never;
  // Cancels from within the progress callback, so the download is certainly under way by then.
  const onProgress = ({ currentStep }: { currentStep: number }) => currentStep === 3 && cancel.abort();
  await expect(downloadPreset(preset, greenwich, onProgress, cancel.signal)).rejects.toThrow('abort');
});
