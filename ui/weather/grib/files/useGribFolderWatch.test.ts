import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../../../core/store/storageForTests';
import { useGribFolderWatch } from './useGribFolderWatch';
import { useGribStack } from './useGribStack';

vi.mock('../decode/parseGribClient', () => ({
  parseGribFile: async (file: File) => {
    const [format, referenceTime = 0] = (await file.text()).split(' ');
    if (format !== 'GRIB') throw new Error('not a GRIB file');
    const grid = { rows: 1, columns: 1, firstLat: 0, firstLng: 0, latStep: 1, lngStep: 1 };
    const step = {
      referenceTime: Number(referenceTime),
      forecastHour: 0,
      grid,
      fields: { windU: Float32Array.of(1) },
    };
    return { filename: file.name, timeSteps: [step], parameters: [] };
  },
}));

let files: File[];
const putFile = (name: string, text: string, lastModified: number) => {
  files = [...files.filter((file) => file.name !== name), new File([text], name, { lastModified })];
};
/** Waits for the next scan of the folder. Returns the name of the file that is then in use. */
const fileInUse = async () => {
  await vi.advanceTimersByTimeAsync(5000);
  return useGribStack.getState().gribFile?.filename;
};

beforeEach(() => {
  stubStorage();
  files = [];
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'setTimeout'] });
  const folder = {
    name: 'Downloads',
    values: async function* () {
      for (const file of files) yield { kind: 'file', name: file.name, getFile: async () => file };
    },
  };
  vi.stubGlobal('showDirectoryPicker', async () => folder);
});
afterEach(() => {
  useGribFolderWatch.getState().stopWatching();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('each new or changed GRIB file comes into use, until watching is stopped', async () => {
  putFile('old.grb', 'GRIB', 1);
  await useGribFolderWatch.getState().startWatching();
  expect(await fileInUse()).toBeUndefined(); // the file was there before the watch began
  putFile('NEW.GRB2', 'GRIB', 2);
  putFile('letter.txt', 'GRIB', 2);
  expect(await fileInUse()).toBe('NEW.GRB2');
  putFile('half.grb', 'GR', 3); // still being copied
  expect(await fileInUse()).toBe('NEW.GRB2');
  putFile('half.grb', 'GRIB', 1); // the copy is complete, and has the date of the original
  expect(await fileInUse()).toBe('half.grb');
  putFile('old.grb', 'GRIB', 5);
  expect(await fileInUse()).toBe('old.grb');
  useGribFolderWatch.getState().stopWatching();
  putFile('later.grb', 'GRIB', 6);
  expect(await fileInUse()).toBe('old.grb');
});

test('of files that are saved together the newest forecast is on the chart, whichever arrives last', async () => {
  await useGribFolderWatch.getState().startWatching();
  putFile('today.grb', 'GRIB 172800000', 1);
  putFile('yesterday.grb', 'GRIB 86400000', 2);
  expect(await fileInUse()).toBe('today.grb');
  putFile('before.grb', 'GRIB 0', 3);
  expect(await fileInUse()).toBe('today.grb');
  await fileInUse();
  putFile('yesterday.grb', 'GRIB 86400000', 9); // saved again, by itself
  expect(await fileInUse()).toBe('yesterday.grb');
});
