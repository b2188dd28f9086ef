import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseGrib2 } from '../../ui/weather/grib/parseGrib2';
import type { Figure } from '../bench';

function bestMs(work: () => void): number {
  const times = Array.from({ length: 7 }, () => {
    const start = performance.now();
    work();
    return performance.now() - start;
  });
  return Math.min(...times);
}

/** Decodes a global wind field of 0.25 degree beside the reference library: at most three times its time. */
export function gribDecoding(): Figure[] {
  const folder = mkdtempSync(join(tmpdir(), 'brivanta-bench-'));
  const script = join(import.meta.dirname, 'gribReference.py');
  try {
    const answer = execFileSync('/usr/bin/python3', [script, folder], { encoding: 'utf8', stdio: 'pipe' });
    return Object.entries<number>(JSON.parse(answer)).map(([name, referenceMs]) => {
      const bytes = new Uint8Array(readFileSync(join(folder, name)));
      return { what: name, measured: bestMs(() => parseGrib2(bytes)), atMost: 3 * referenceMs, unit: 'ms' };
    });
  } catch (error) {
    throw new Error('the reference is missing (apt-get install python3-eccodes gdal-bin)', { cause: error });
  } finally {
    rmSync(folder, { recursive: true });
  }
}
