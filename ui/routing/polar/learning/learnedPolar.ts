import * as v from 'valibot';
import { storedValue } from '../../../core/store/storedValue';
import type { Polar } from '../polar';
import { hasWholeTable, numbers } from '../storedPolar';
import type { WaveDeratingTable } from '../waveDerating';

/** Observations near one wind angle and wind speed of the polar's table. */
export interface PolarObservationCell {
  /** Sum of the speeds in knots, corrected to flat water and to the cell's exact angle and wind speed. */
  sumSpeed: number;
  count: number;
  sumWaveHeight: number;
  waveCount: number;
}

/** A polar that is corrected by logged speeds. Its `speeds` are a blend of the base polar's and the observed ones. */
export interface LearnedPolar extends Polar {
  basePolarName: string;
  /** Speeds of the base polar, on the same axes. Each update starts from these, so errors don't accumulate. */
  baseSpeeds: number[][];
  /** For each angle and wind. */
  observations: PolarObservationCell[][];
  totalObservations: number;
  crossingsUsed: number;
  /** Ids of the logged sessions that are included. Each counts once. */
  crossings: string[];
  /** ISO 8601. */
  lastUpdated: string;
  /** Mean observed speed in percent of the base polar. */
  avgEfficiency: number;
  waveDerating: WaveDeratingTable;
}

const notNegative = v.pipe(v.number(), v.minValue(0));
const Cell = v.object({
  sumSpeed: notNegative,
  count: notNegative,
  sumWaveHeight: notNegative,
  waveCount: notNegative,
});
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
    totalObservations: notNegative,
    crossingsUsed: notNegative,
    crossings: v.array(v.string()),
    lastUpdated: v.string(),
    avgEfficiency: v.number(),
    waveDerating: v.object({
      hs: numbers,
      tp: numbers,
      dir: numbers,
      ratios: v.array(v.array(numbers)),
      observations: cube(v.object({ sumRatio: notNegative, count: notNegative })),
      totalObservations: notNegative,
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

/** The learned polar as it is kept in the browser. */
export const storedLearnedPolar = storedValue<LearnedPolar | null>(
  'brivanta-learned-polar',
  v.nullable(Stored),
  null,
);

/** The polar that a learned one is based on. */
export const basePolarOf = ({ basePolarName, baseSpeeds, tws, twa, boatSpecs }: LearnedPolar): Polar => ({
  name: basePolarName,
  tws,
  twa,
  speeds: baseSpeeds,
  ...(boatSpecs && { boatSpecs }),
});
