import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../../../core/store/storageForTests';
import { useGribFolderWatch } from './useGribFolderWatch';
import { useGribStack } from './useGribStack';

vi.mock('../decode/parseGribClient', () => ({
  parseGribFile: async (file: File) => {
    if ((await file.text()) !== 'GRIB') throw new Error('not a GRIB file');
    const grid = { rows: 1, columns: 1, firstLat: 0, firstLng: 0, latStep: 1, lngStep: 1 };
    const step = { referenceTime: 0, forecastHour: 0, grid, fields: { windU: Float32Array.of(1) } };
    return { filename: file.name, timeSteps: [step], parameters: [] };
  },
}));

let files: File[];
const put = (name: string, text: string, lastModified: number) => {
  files = [...files.filter((file) => file.name !== name), new File([text], name, { lastModified })];
};
/** The next look into the folder, and the name of the file that is then in use. */
const inUse = async () => {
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

test('takes each new or changed GRIB file into use, until it is stopped', async () => {
  put('old.grb', 'GRIB', 1);
  await useGribFolderWatch.getState().startWatching();
  expect(await inUse()).toBeUndefined();
  put('NEW.GRB2', 'GRIB', 2);
  put('letter.txt', 'GRIB', 2);
  expect(await inUse()).toBe('NEW.GRB2');
  put('half.grb', 'GR', 3);
  expect(await inUse()).toBe('NEW.GRB2');
  put('half.grb', 'GRIB', 4);
  expect(await inUse()).toBe('half.grb');
  put('old.grb', 'GRIB', 5);
  expect(await inUse()).toBe('old.grb');
  useGribFolderWatch.getState().stopWatching();
  put('later.grb', 'GRIB', 6);
  expect(await inUse()).toBe('old.grb');
});
