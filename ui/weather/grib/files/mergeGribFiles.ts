import { HOUR_MS } from '../../../../common/utcTime';
import { breather } from '../../../core/breather';
import { fetchableMs } from '../../at/weatherAge';
import {
  GRIB_FIELDS,
  type GribField,
  type GribFile,
  type GribTimeStep,
  gribMadeAtMs,
  gribStepValidTimeMs,
  newestGribAge,
} from '../decode/gribFile';
import { NEAR_MS, nearestGribStep } from '../decode/gribLookUp';
import { nodeFinder } from '../decode/nodeFinder';

/** The fields that one file contributes to the merged file. */
export interface GribContribution {
  filename: string;
  fieldsCovered: GribField[];
}

export interface GribMergeResult {
  merged: GribFile;
  /** In the order of the files. */
  contributions: GribContribution[];
}

/** Fields that a place takes from one and the same run, if that has the first of them. */
const GROUPS: readonly (readonly [GribField, ...GribField[]])[] = [
  ['windU', 'windV', 'windGust'],
  ['pressure'],
  ['temperature'],
  ['waveHeight', 'waveDirection', 'wavePeriod'],
  ['windWaveHeight', 'windWaveDirection', 'windWavePeriod'],
  ['swellHeight', 'swellDirection', 'swellPeriod'],
  ['secondarySwellHeight', 'secondarySwellDirection', 'secondarySwellPeriod'],
  ['oceanCurrentVelocity', 'oceanCurrentDirection'],
  ['seaLevelHeight'],
];

const hasValue = (values: Float32Array | undefined) => values?.some((value) => !Number.isNaN(value)) ?? false;

const coveredFields = ({ timeSteps }: GribFile): GribField[] =>
  GRIB_FIELDS.filter((field) => timeSteps.some((step) => hasValue(step.fields[field])));

const fileFetchableMs = (file: GribFile) => fetchableMs(newestGribAge(file));

const endMs = ({ timeSteps }: GribFile) => Math.max(...timeSteps.map(gribStepValidTimeMs));

/** Mean time between a file's steps. */
export function stepMs({ timeSteps }: GribFile): number {
  const times = new Set(timeSteps.map(gribStepValidTimeMs));
  return times.size > 1
    ? (Math.max(...times) - Math.min(...times)) / (times.size - 1)
    : Number.POSITIVE_INFINITY;
}

/** Sorts files by age, the newest first. Of one run, the file with the shortest steps comes first. */
export const newestFirst = (files: readonly GribFile[]) =>
  files.toSorted((a, b) => fileFetchableMs(b) - fileFetchableMs(a) || stepMs(a) - stepMs(b));

const areaOf = ({ timeSteps: [step] }: GribFile) =>
  step ? Math.abs(step.grid.rows * step.grid.latStep * step.grid.columns * step.grid.lngStep) : 0;

const highestOf = (files: readonly GribFile[], amountOf: (file: GribFile) => number) =>
  files.reduce((highest, file) => (amountOf(file) > amountOf(highest) ? file : highest));

/** The time steps of an ensemble's first member, usually the control run. Other files have no members, and give all steps. */
const firstMember = ({ timeSteps }: GribFile) =>
  timeSteps.filter(({ member }) => member === timeSteps[0]?.member);

/**
 * The time steps to merge into: all of the files with wind, so that a gale between two steps of one isn't lost, and after their
 * last one those of the others, such as a longer wave forecast.
 */
function stepsToFill(files: readonly GribFile[], filesWithWind: readonly GribFile[]): GribTimeStep[] {
  const lastMs = Math.max(...filesWithWind.map(endMs));
  const laterSteps = files.flatMap(firstMember).filter((step) => gribStepValidTimeMs(step) > lastMs);
  const steps = [...laterSteps, ...filesWithWind.flatMap(firstMember)];
  const byTime = new Map(steps.map((step) => [gribStepValidTimeMs(step), step]));
  return [...byTime].sort(([a], [b]) => a - b).map(([, step]) => step);
}

/** A group's values at the target's nodes for one time, with the run that most of them come from. */
interface FilledGroup {
  fields: GribTimeStep['fields'];
  madeAtMs: number;
}

/**
 * Merges several files into one, with the grid of the largest file with wind, so that a wave file doesn't make the wind coarser.
 * Each value comes from the newest run that has one there, at the nearest time within three hours. Of an ensemble the first member
 * is merged; the others stay in `mergedFrom`, where `ensemblesIn` finds them.
 */
export async function mergeGribFiles(files: readonly GribFile[]): Promise<GribMergeResult> {
  const [only] = files;
  if (!only) throw new Error('mergeGribFiles: no files to merge');
  if (files.length === 1) {
    return { merged: only, contributions: [{ filename: only.filename, fieldsCovered: coveredFields(only) }] };
  }
  const withWind = files.filter(({ timeSteps }) => timeSteps.some(({ fields }) => hasValue(fields.windU)));
  const leading = withWind.length > 0 ? withWind : files;
  const target = highestOf(leading, areaOf).timeSteps[0]?.grid as GribTimeStep['grid'];
  const findNodes = nodeFinder(target, 0.5);
  const sources = newestFirst(files).map((file) => ({
    file,
    contributed: new Set<GribField>(),
    stepsOfGroups: GROUPS.map(([key]) => firstMember(file).filter(({ fields }) => fields[key])),
  }));

  function fillGroup(group: (typeof GROUPS)[number], step: GribTimeStep): FilledGroup | null {
    const size = target.rows * target.columns;
    const [key] = group;
    const fields: GribTimeStep['fields'] = {};
    const known = new Uint8Array(size);
    let unknownCount = size;
    let largestShare = 0;
    let madeAt = 0;
    for (const { file, contributed, stepsOfGroups } of sources) {
      const timeSteps = stepsOfGroups[GROUPS.indexOf(group)] ?? [];
      const source =
        unknownCount > 0 && nearestGribStep({ ...file, timeSteps }, gribStepValidTimeMs(step), NEAR_MS);
      if (!source) continue;
      const keyValues = source.fields[key] as Float32Array;
      const nodes = nodesOfSteps.get(source) ?? findNodes(source);
      nodesOfSteps.set(source, nodes);
      const filled = nodes.map((node, i) =>
        known[i] || node < 0 || Number.isNaN(keyValues[node]) ? -1 : node,
      );
      const share = filled.reduce((count, node) => count + Number(node >= 0), 0);
      if (share === 0) continue;
      unknownCount -= share;
      if (share > largestShare) [largestShare, madeAt] = [share, gribMadeAtMs(file, source, key)];
      for (const [i, node] of filled.entries()) if (node >= 0) known[i] = 1;
      for (const field of group) {
        const values = source.fields[field];
        if (!values) continue;
        contributed.add(field);
        fields[field] ??= new Float32Array(size).fill(Number.NaN);
        const data = fields[field];
        for (const [i, node] of filled.entries()) if (node >= 0) data[i] = values[node] as number;
      }
    }
    return largestShare > 0 ? { fields, madeAtMs: madeAt } : null;
  }

  const breathe = breather();
  /** The nodes to read in each time step of the files, cached for the groups of one time. */
  let nodesOfSteps = new Map<GribTimeStep, Int32Array>();
  const timeSteps: GribTimeStep[] = [];
  for (const { member: _, ...step } of stepsToFill(files, leading)) {
    const fields: GribTimeStep['fields'] = {};
    const runs: GribTimeStep['runs'] = {};
    nodesOfSteps = new Map();
    for (const group of GROUPS) {
      await breathe();
      const filledGroup = fillGroup(group, step);
      if (!filledGroup) continue;
      Object.assign(fields, filledGroup.fields);
      for (const field of group) if (fields[field]) runs[field] = filledGroup.madeAtMs;
    }
    const referenceTime = runs.windU ?? Object.values(runs)[0] ?? step.referenceTime;
    const forecastHour = (gribStepValidTimeMs(step) - referenceTime) / HOUR_MS;
    timeSteps.push({ ...step, referenceTime, forecastHour, grid: target, fields, runs });
  }
  const merged: GribFile = {
    filename: `merged(${files.map((file) => file.filename).join(' + ')})`,
    timeSteps,
    parameters: [...new Set(files.flatMap((file) => file.parameters))],
    isIncomplete: files.some((file) => file.isIncomplete),
    mergedFrom: sources.map(({ file }) => file),
  };
  const contributions = files.map((file) => ({
    filename: file.filename,
    fieldsCovered: [...(sources.find((source) => source.file === file)?.contributed ?? [])],
  }));
  return { merged, contributions };
}
