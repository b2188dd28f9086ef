import type { LatLng } from '../../../../common/sphere';
import { HOUR_MS } from '../../../../common/utcTime';
import { breather } from '../../../core/breather';
import { isNewer } from '../../at/weatherAge';
import { type Reading, weatherInFile } from '../../at/witnesses';
import { type GribFile, gribNodeAt, gribStepValidTimeMs } from '../decode/gribFile';
import { newestFirst, stepMs } from './mergeGribFiles';
import { withTotalSea } from './totalSea';

// The files that the sailor opened before the one on the chart. They warn where nothing newer speaks, and go when they have no more to tell.

/** Up to `count` indices from the first to the last, evenly spaced. */
const spread = (length: number, count: number) => [
  ...new Set(Array.from({ length: count }, (_, i) => Math.round((i * (length - 1)) / (count - 1)))),
];

const ROWS = 9;
const TIMES = 24;

/** Some nodes of a file, those at its corners and edges included. */
function nodesIn({ timeSteps }: GribFile): LatLng[] {
  const step = timeSteps.at(-1);
  if (!step) return [];
  const { rows, columns } = step.grid;
  return spread(rows, ROWS).flatMap((row) =>
    spread(columns, ROWS).map((column) => gribNodeAt({ ...step, fields: {} }, row, column)),
  );
}

/** The hours that a file still has to tell. */
function hoursIn({ timeSteps }: GribFile, nowMs: number): number[] {
  const times = [...new Set(timeSteps.map(gribStepValidTimeMs))].filter((time) => time > nowMs - HOUR_MS);
  return times.length === 0 ? [] : spread(times.length, TIMES).map((i) => times[i] as number);
}

function readingsIn(file: GribFile, place: LatLng, timeMs: number): (Reading<unknown> | null)[] {
  const { air, sea, water } = weatherInFile(withTotalSea(file), place, timeMs);
  return [air().wind, air().pressure, sea().sea, water().current, water().seaLevel];
}

const isSame = (a: Reading<unknown>, b: Reading<unknown>) =>
  JSON.stringify(a.value) === JSON.stringify(b.value);

/** Whether a file's nodes and hours are as close as those of another, so that a small gale between them is in both. */
function isAsFine(file: GribFile, other: GribFile): boolean {
  const [grid, otherGrid] = [file.timeSteps[0]?.grid, other.timeSteps[0]?.grid];
  if (!grid || !otherGrid) return false;
  return (
    Math.abs(grid.latStep) <= Math.abs(otherGrid.latStep) &&
    grid.lngStep <= otherGrid.lngStep &&
    stepMs(file) <= stepMs(other)
  );
}

/** Whether a file tells something from now on that no newer file tells again, and none tells the same. */
async function tellsMore(file: GribFile, others: readonly GribFile[], nowMs: number): Promise<boolean> {
  const breathe = breather();
  const nodes = nodesIn(file);
  const asFine = new Set(others.filter((other) => isAsFine(other, file)));
  for (const time of hoursIn(file, nowMs).toReversed()) {
    await breathe();
    for (const node of nodes) {
      const said = readingsIn(file, node, time);
      if (said.every((reading) => reading === null)) continue;
      const saidByOthers = others.map((other) => ({ other, readings: readingsIn(other, node, time) }));
      const isReplaced = (reading: Reading<unknown>, i: number) =>
        saidByOthers.some(({ other, readings: { [i]: told } }) =>
          told ? isNewer(told, reading) || (asFine.has(other) && isSame(told, reading)) : false,
        );
      if (said.some((reading, i) => reading && !isReplaced(reading, i))) return true;
    }
  }
  return false;
}

/** Those of the sailor's other files that still have something to tell beside those on the chart, the newest first. */
export async function filesWithMore(
  otherFiles: readonly GribFile[],
  onChart: readonly GribFile[],
  nowMs: number,
): Promise<GribFile[]> {
  const files = newestFirst(otherFiles);
  const kept: GribFile[] = [];
  for (const file of files) if (await tellsMore(file, [...onChart, ...kept], nowMs)) kept.push(file);
  return kept;
}
