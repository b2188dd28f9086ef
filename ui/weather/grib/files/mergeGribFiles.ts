import {
  GRIB_FIELDS,
  type GribField,
  type GribFile,
  type GribTimeStep,
  gribMadeAtMs,
  gribStepValidTimeMs,
} from '../decode/gribFile';
import { nearestGribNodes } from '../decode/gribGrid';
import { NEAR_MS, nearestGribStep } from '../decode/gribLookUp';

/** What one file of a stack gives to the file that all of them make. */
export interface GribContribution {
  filename: string;
  fieldsCovered: GribField[];
}

export interface GribMergeResult {
  merged: GribFile;
  /** In the order of the stack. */
  contributions: GribContribution[];
}

const hasValue = (values: Float32Array | undefined) => values?.some((value) => !Number.isNaN(value)) ?? false;

function coveredFields({ timeSteps }: GribFile): GribField[] {
  return GRIB_FIELDS.filter((field) => timeSteps.some((step) => hasValue(step.fields[field])));
}

/**
 * One file out of a stack: the steps and grids of the first, with the fields that it lacks taken from the others at
 * the nearest node of the nearest time within three hours. An earlier file's value stands before a later one's.
 */
export function mergeGribFiles(files: readonly GribFile[]): GribMergeResult {
  const [primary, ...others] = files;
  if (!primary) throw new Error('mergeGribFiles: no files to merge');
  const covered = coveredFields(primary);
  const secondaries = others.map((file) => ({
    file,
    candidates: coveredFields(file).filter((field) => !covered.includes(field)),
    given: new Set<GribField>(),
  }));

  const timeSteps = primary.timeSteps.map((step) => {
    const fields = { ...step.fields };
    const runs = { ...step.runs };
    for (const { file, candidates, given } of secondaries) {
      const source = candidates.length > 0 && nearestGribStep(file, gribStepValidTimeMs(step), NEAR_MS);
      if (!source) continue;
      for (const [field, values] of onGridOf(step, source, candidates)) {
        const filled = filledUp(fields[field], values);
        if (!filled) continue;
        const madeAt = gribMadeAtMs(file, source, field);
        runs[field] = Math.min(madeAt, runs[field] ?? madeAt);
        fields[field] = filled;
        given.add(field);
      }
    }
    return { ...step, fields, runs };
  });

  const contributions = [
    { filename: primary.filename, fieldsCovered: covered },
    ...secondaries.map(({ file, given }) => ({ filename: file.filename, fieldsCovered: [...given] })),
  ];
  if (secondaries.every(({ candidates }) => candidates.length === 0))
    return { merged: primary, contributions };
  const merged = {
    ...primary,
    filename: `merged(${files.map((file) => file.filename).join(' + ')})`,
    timeSteps,
    parameters: [...new Set(files.flatMap((file) => file.parameters))],
    isIncomplete: files.some((file) => file.isIncomplete),
  };
  return { merged, contributions };
}

/** A step's fields, each node's value taken from the nearest node of another step. */
function onGridOf(step: GribTimeStep, source: GribTimeStep, fields: readonly GribField[]) {
  const nodes = nearestGribNodes(source.grid, step.grid);
  const isSameGrid =
    nodes.length === source.grid.rows * source.grid.columns && nodes.every((n, i) => n === i);
  return fields.flatMap((field): [GribField, Float32Array][] => {
    const values = source.fields[field];
    if (!values) return [];
    return [[field, isSameGrid ? values : Float32Array.from(nodes, (n) => values[n] ?? Number.NaN)]];
  });
}

/** The first list with the second's values where it has none; null when the second adds nothing. */
function filledUp(values: Float32Array | undefined, more: Float32Array): Float32Array | null {
  if (!values) return hasValue(more) ? more : null;
  if (!values.some((value, i) => Number.isNaN(value) && !Number.isNaN(more[i]))) return null;
  return values.map((value, i) => (Number.isNaN(value) ? (more[i] as number) : value));
}
