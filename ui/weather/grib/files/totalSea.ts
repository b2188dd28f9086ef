import type { GribFile, GribTimeStep } from '../decode/gribFile';

type Fields = GribTimeStep['fields'];

/** The total waves of a time step that has only wind waves and swell, with the direction and period of the higher ones. */
function seaOfParts(fields: Fields): Fields {
  const { windWaveHeight, swellHeight } = fields;
  if (!windWaveHeight || !swellHeight) {
    const part = windWaveHeight ? 'windWave' : 'swell';
    const total: Fields = {};
    const [height, direction, period] = [
      fields[`${part}Height`],
      fields[`${part}Direction`],
      fields[`${part}Period`],
    ];
    if (height) total.waveHeight = height;
    if (direction) total.waveDirection = direction;
    if (period) total.wavePeriod = period;
    return total;
  }
  // If only one of the two has a value, the other counts as zero.
  const height = (windWaveM: number, swellM: number) =>
    Number.isNaN(windWaveM) && Number.isNaN(swellM) ? Number.NaN : Math.hypot(windWaveM || 0, swellM || 0);
  const higher = (i: number) => ((swellHeight[i] || 0) > (windWaveHeight[i] || 0) ? 'swell' : 'windWave');
  const ofHigher = (field: 'Direction' | 'Period') =>
    windWaveHeight.map((_, i) => fields[`${higher(i)}${field}`]?.[i] ?? Number.NaN);
  return {
    waveHeight: windWaveHeight.map((windWaveM, i) => height(windWaveM, swellHeight[i] as number)),
    waveDirection: ofHigher('Direction'),
    wavePeriod: ofHigher('Period'),
  };
}

const completed = new WeakMap<GribFile, GribFile>();

/** Adds the total waves to a file that has only wind waves and swell: all warnings judge the total. Memoized. */
export function withTotalSea(file: GribFile): GribFile {
  const complete = completed.get(file) ?? addTotalSea(file);
  completed.set(file, complete);
  return complete;
}

function addTotalSea(file: GribFile): GribFile {
  const hasField = (name: keyof Fields) => file.timeSteps.some(({ fields }) => fields[name]);
  if (hasField('waveHeight') || !(hasField('windWaveHeight') || hasField('swellHeight'))) return file;
  const timeSteps = file.timeSteps.map((step) => ({
    ...step,
    fields: { ...step.fields, ...seaOfParts(step.fields) },
  }));
  return { ...file, timeSteps };
}
