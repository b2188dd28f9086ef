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

const hasValue = (values: Float32Array | undefined) => values?.some((value) => !Number.isNaN(value)) ?? false;

function coveredFields({ timeSteps }: GribFile): GribField[] {
  return GRIB_FIELDS.filter((field) => timeSteps.some((step) => hasValue(step.fields[field])));
}

/**
 * Merges several files into one, with the steps and grid of the first. Fields that it lacks are taken from the
 * others, at the nearest node of the nearest time within three hours. Files earlier in the list take precedence.
 */
export function mergeGribFiles(files: readonly GribFile[]): GribMergeResult {
  const [primary, ...otherFiles] = files;
  if (!primary) throw new Error('mergeGribFiles: no files to merge');
  const primaryFields = coveredFields(primary);
  const secondaries = otherFiles.map((file) => ({
    file,
    candidates: coveredFields(file).filter((field) => !primaryFields.includes(field)),
    contributed: new Set<GribField>(),
  }));

  const timeSteps = primary.timeSteps.map((step) => {
    const fields = { ...step.fields };
    const runs = { ...step.runs };
    for (const { file, candidates, contributed } of secondaries) {
      const source = candidates.length > 0 && nearestGribStep(file, gribStepValidTimeMs(step), NEAR_MS);
      if (!source) continue;
      for (const [field, values] of resample(step, source, candidates)) {
        const filled = fillGaps(fields[field], values);
        if (!filled) continue;
        const madeAt = gribMadeAtMs(file, source, field);
        runs[field] = Math.min(madeAt, runs[field] ?? madeAt);
        fields[field] = filled;
        contributed.add(field);
      }
    }
    return { ...step, fields, runs };
  });

  const contributions = [
    { filename: primary.filename, fieldsCovered: primaryFields },
    ...secondaries.map(({ file, contributed }) => ({
      filename: file.filename,
      fieldsCovered: [...contributed],
    })),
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

/** Fields of `source` on the grid of `step`: each node gets the value of the nearest node. */
function resample(step: GribTimeStep, source: GribTimeStep, fields: readonly GribField[]) {
  const nodes = nearestGribNodes(source.grid, step.grid);
  const isSameGrid =
    nodes.length === source.grid.rows * source.grid.columns && nodes.every((n, i) => n === i);
  return fields.flatMap((field): [GribField, Float32Array][] => {
    const values = source.fields[field];
    if (!values) return [];
    return [[field, isSameGrid ? values : Float32Array.from(nodes, (n) => values[n] ?? Number.NaN)]];
  });
}

/** Fills the gaps of `values` from `fallback`; null if `fallback` adds nothing. */
function fillGaps(values: Float32Array | undefined, fallback: Float32Array): Float32Array | null {
  if (!values) return hasValue(fallback) ? fallback : null;
  if (!values.some((value, i) => Number.isNaN(value) && !Number.isNaN(fallback[i]))) return null;
  return values.map((value, i) => (Number.isNaN(value) ? (fallback[i] as number) : value));
}
