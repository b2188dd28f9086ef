import { readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { box, writeCell } from '../../../host/services/enc/cellForTests';
import { zipOf } from '../../../host/zipOf';
import type { StandIn } from '../standin';

/**
 * A zip file with one fictitious chart cell, at a scale of 1 : 12,000: a bay 6 to 12 m deep with an island, a wreck at 3 m and a
 * green can buoy with a flashing light. The codes are those of S-57, the standard for electronic charts.
 */
async function* archive(name: string) {
  const path = join(tmpdir(), `${name}-${process.pid}.000`);
  await rm(path, { force: true });
  await writeCell(path, 12_000, [
    { s57: 'M_COVR', shape: box(-74.05, 40.6, -74, 40.65), attributes: { CATCOV: 1 } },
    { s57: 'DEPARE', shape: box(-74.05, 40.6, -74, 40.65), attributes: { DRVAL1: 6, DRVAL2: 12 } },
    { s57: 'LNDARE', shape: box(-74.03, 40.62, -74.02, 40.63) },
    { s57: 'WRECKS', shape: [-74.01, 40.61], attributes: { VALSOU: 3 } },
    {
      s57: 'BOYLAT',
      shape: [-74.04, 40.61],
      attributes: { COLOUR: ['4'], CATLAM: 1, BOYSHP: 2, OBJNAM: 'Made-up 1' },
    },
    { s57: 'LIGHTS', shape: [-74.04, 40.61], attributes: { COLOUR: ['4'], LITCHR: 2, SIGPER: 4, VALNMR: 4 } },
  ]);
  yield zipOf({ [`ENC_ROOT/${name}/${name}.000`]: await readFile(path) });
  await rm(path);
}

/** NOAA's electronic charts. This stand-in serves single cells, but none of the large packs. */
export const noaaEnc: StandIn = {
  answer({ path }) {
    const [, name] = /\/(US5\w+)\.zip$/.exec(path) ?? [];
    return name ? { type: 'application/zip', body: archive(name) } : { status: 404, body: 'Not found' };
  },
};

const RHINE = 'WW31_2026-11-30_310_866';

/** German river charts: a single one, in a newer edition than the program's list has. */
export const elwisEnc: StandIn = {
  answer({ query }) {
    const file = query.get('file');
    if (file === RHINE) return { type: 'application/zip', body: archive('DE5RHINE') };
    return file
      ? { status: 404, body: 'Not found' }
      : { type: 'text/html', body: `<a href="Download?file=${RHINE}">` };
  },
};
