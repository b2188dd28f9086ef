import { type Figure, POSSIBLE } from '../../../../common/possible';
import { KNOTS_PER_MPS } from '../../../../common/units';
import { GRIB_FIELDS, type GribField, type GribFile } from './gribFile';

/** The kind of figure whose limits in `POSSIBLE` apply to a field; null for a field without limits. */
function figureOf(field: GribField): Figure | null {
  if (['windU', 'windV', 'windGust'].includes(field)) return 'windKn';
  if (field === 'pressure') return 'seaPressureHpa';
  if (field === 'temperature') return 'airC';
  if (field === 'oceanCurrentVelocity') return 'currentKn';
  if (field.endsWith('Direction')) return 'directionDeg';
  if (field.endsWith('Period')) return 'wavePeriodS';
  return field === 'seaLevelHeight' ? null : 'waveM';
}

/** Replaces impossible values by NaN. Some files write missing values as -9999. */
export function removeImpossibleValues(file: GribFile): GribFile {
  for (const { fields } of file.timeSteps)
    for (const field of GRIB_FIELDS) {
      const values = fields[field];
      const figure = figureOf(field);
      if (!values || !figure) continue;
      const isWindComponent = field === 'windU' || field === 'windV'; // components in metres per second, of either sign
      const most = POSSIBLE[figure][1] / (isWindComponent ? KNOTS_PER_MPS : 1);
      const least = isWindComponent ? -most : POSSIBLE[figure][0];
      for (let i = 0; i < values.length; i++) {
        const value = values[i] as number;
        if (!(value >= least && value <= most)) values[i] = Number.NaN;
      }
    }
  return file;
}
