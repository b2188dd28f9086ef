import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseGrib2 } from '../../ui/weather/grib/decode/parseGrib2';
import { removeImpossibleValues } from '../../ui/weather/grib/decode/possibleValues';
import type { Figure } from '../bench';

const REFERENCE = join(import.meta.dirname, 'gribReference.py');

function bestMs(work: () => void): number {
  const times = Array.from({ length: 7 }, () => {
    const start = performance.now();
    work();
    return performance.now() - start;
  });
  return Math.min(...times);
}

/**
 * Decodes two files with the same global wind at 0.25 degree, in two GRIB packings. The limit is 1.5 times what the library
 * ecCodes takes in the same run.
 */
export function gribDecoding(): Figure[] {
  const folder = mkdtempSync(join(tmpdir(), 'brivanta-bench-'));
  try {
    const output = execFileSync('/usr/bin/python3', [REFERENCE, folder], { encoding: 'utf8', stdio: 'pipe' });
    const before = process.memoryUsage().rss;
    const times = Object.entries<number>(JSON.parse(output)).map(([name, referenceMs]) => {
      const bytes = new Uint8Array(readFileSync(join(folder, name)));
      return {
        label: name,
        measured: bestMs(() => removeImpossibleValues(parseGrib2(bytes))),
        atMost: 1.5 * referenceMs,
        unit: 'ms',
      };
    });
    const memoryMb = (process.memoryUsage().rss - before) / 2 ** 20;
    return [...times, { label: 'memory for both files', measured: memoryMb, atMost: 300, unit: 'MB' }];
  } catch (cause) {
    throw new Error('needs ecCodes and GDAL: apt-get install python3-eccodes gdal-bin', { cause });
  } finally {
    rmSync(folder, { recursive: true });
  }
}
