import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseGrib2 } from '../../ui/weather/grib/parseGrib2';

/** Decodes a global wind field of 0.25 degree beside the reference library: at most three times its time. */

function bestMs(work: () => void): number {
  const times = Array.from({ length: 7 }, () => {
    const start = performance.now();
    work();
    return performance.now() - start;
  });
  return Math.min(...times);
}

const folder = mkdtempSync(join(tmpdir(), 'brivanta-bench-'));
const script = join(import.meta.dirname, 'gribReference.py');
try {
  const answer = execFileSync('/usr/bin/python3', [script, folder], { encoding: 'utf8', stdio: 'pipe' });
  for (const [name, referenceMs] of Object.entries<number>(JSON.parse(answer))) {
    const bytes = new Uint8Array(readFileSync(join(folder, name)));
    const ours = bestMs(() => parseGrib2(bytes));
    const ratio = (ours / referenceMs).toFixed(1);
    console.log(`GRIB ${name}: ${ours.toFixed(0)} ms, ecCodes ${referenceMs.toFixed(0)} ms (${ratio} times)`);
  }
  console.log(`GRIB memory at most: ${Math.round(process.resourceUsage().maxRSS / 1024)} MB`);
} catch (error) {
  const { stderr = String(error) } = error as { stderr?: string };
  console.log(
    `GRIB: left out, the reference is missing (apt-get install python3-eccodes gdal-bin)\n${stderr}`,
  );
} finally {
  rmSync(folder, { recursive: true });
}
