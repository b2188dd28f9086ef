import * as v from 'valibot';
import { storedValue } from '../../../core/store/storedValue';
import type { Polar } from '../polar';
import { hasWholeTable, numbers } from '../storedPolar';
import type { WaveDeratingTable } from '../waveDerating';

/** What was logged near one angle and wind of the table. */
export interface PolarObservationCell {
  /** Knots through flat water, brought to the cell's own angle and wind. */
  sumSpeed: number;
  count: number;
  sumWaveHeight: number;
  waveCount: number;
}

/** A polar corrected by what the boat really did. Its `speeds` are blended from its base's and the observed ones. */
export interface LearnedPolar extends Polar {
  basePolarName: string;
  /** Of the polar that it was begun from, on the same axes: nothing is learned from what was learned. */
  baseSpeeds: number[][];
  /** For each angle and wind. */
  observations: PolarObservationCell[][];
  totalObservations: number;
  crossingsUsed: number;
  /** The sessions that were learned from: each teaches once. */
  crossings: string[];
  /** ISO 8601. */
  lastUpdated: string;
  /** Percent of the base's speed. */
  avgEfficiency: number;
  waveDerating: WaveDeratingTable;
}

const count = v.pipe(v.number(), v.minValue(0));
const Cell = v.object({ sumSpeed: count, count, sumWaveHeight: count, waveCount: count });
const cube = <T extends v.GenericSchema>(cell: T) => v.array(v.array(v.array(cell)));

const Stored: v.GenericSchema<unknown, LearnedPolar> = v.pipe(
  v.looseObject({
    name: v.string(),
    tws: numbers,
    twa: numbers,
    speeds: v.array(numbers),
    basePolarName: v.string(),
    baseSpeeds: v.array(numbers),
    observations: v.array(v.array(Cell)),
    totalObservations: count,
    crossingsUsed: count,
    crossings: v.array(v.string()),
    lastUpdated: v.string(),
    avgEfficiency: v.number(),
    waveDerating: v.object({
      hs: numbers,
      tp: numbers,
      dir: numbers,
      ratios: v.array(v.array(numbers)),
      observations: cube(v.object({ sumRatio: count, count })),
      totalObservations: count,
    }),
  }),
  v.check(
    (polar) =>
      hasWholeTable(polar) &&
      hasWholeTable({ ...polar, speeds: polar.baseSpeeds }) &&
      polar.observations.length === polar.twa.length &&
      polar.observations.every((row) => row.length === polar.tws.length),
  ),
  v.transform((polar) => polar as LearnedPolar),
);

export const storedLearnedPolar = storedValue<LearnedPolar | null>(
  'brivanta-learned-polar',
  v.nullable(Stored),
  null,
);

/** The polar that it was begun from. */
export const basePolarOf = ({ basePolarName, baseSpeeds, tws, twa, boatSpecs }: LearnedPolar): Polar => ({
  name: basePolarName,
  tws,
  twa,
  speeds: baseSpeeds,
  ...(boatSpecs && { boatSpecs }),
});
