import * as v from 'valibot';
import { RAD } from '../../../../common/angles';
import { isPossible } from '../../../../common/possible';
import { bracketIndex } from '../breakpoints';
import type { BoatSpecs, Polar } from '../polar';
import { parsePythonLiteralData } from './pythonLiteral';

const text = v.fallback(v.string(), '');
const figure = v.fallback(v.number(), 0);
const numbers = v.array(v.pipe(v.number(), v.finite()));

/**
 * A certificate of the Offshore Racing Congress (ORC): the hull and its predicted speeds. Hardly any field is in every record.
 */
const OrcRecord = v.object({
  sailnumber: text,
  country: text,
  name: text,
  boat: v.object({
    builder: text,
    type: text,
    year: figure,
    sizes: v.fallback(v.record(v.string(), v.unknown()), {}),
  }),
  /** Predicted speeds: a row under the key of each angle, and the best angles upwind and downwind. */
  vpp: v.fallback(v.record(v.string(), v.unknown()), {}),
});
export type OrcRecord = v.InferOutput<typeof OrcRecord>;

/** A boat in the list of the picker. */
export interface OrcCatalogEntry {
  /** Index in the file. It identifies the boat, because sail numbers aren't unique. */
  index: number;
  sailnumber: string;
  country: string;
  name: string;
  builder: string;
  type: string;
  /** 0 if unknown. */
  year: number;
  /** Metres; 0 if unknown. */
  loa: number;
}

/** The records of a catalogue file by their index; null for an unusable one. */
export function readOrcRecords(file: string): (OrcRecord | null)[] {
  const records = v.parse(v.array(v.unknown()), parseFile(file));
  return records.map((record) => {
    const read = v.safeParse(OrcRecord, record);
    return read.success ? read.output : null;
  });
}

/** Parses a catalogue file, which is either JSON or a Python literal. */
function parseFile(file: string): unknown {
  try {
    return JSON.parse(file);
  } catch {
    return parsePythonLiteralData(file);
  }
}

/** The boats of a catalogue, sorted by design and name. */
export function orcCatalogEntries(records: readonly (OrcRecord | null)[]): OrcCatalogEntry[] {
  const { compare } = new Intl.Collator();
  return records
    .flatMap((record, index) => {
      if (!record) return [];
      const { sailnumber, country, name, boat } = record;
      const { builder, type, year, sizes } = boat;
      return [{ index, sailnumber, country, name, builder, type, year, loa: positive(sizes.loa) ?? 0 }];
    })
    .sort((a, b) => compare(a.type, b.type) || compare(a.name, b.name));
}

const positive = (value: unknown) => (typeof value === 'number' && value > 0 ? value : undefined);

/**
 * Angles that are added to the certificate's own, which begin at 52° although a boat sails closer to the wind. Her best angle
 * upwind changes with the wind speed by a few degrees, so they are only 4° apart.
 */
const CLOSE_HAULED = [36, 40, 44];
const RUNNING = [160, 170, 180];
/** Speed at 180° relative to the last row, for records without a best downwind angle. */
const RUN_SPEED_FACTOR = 0.85;
/**
 * Share of the downwind VMG that is lost for each degree beyond the best angle. An estimate: certificates have no dead
 * run.
 */
const RUN_LOSS_PER_DEG = 0.001;

const best = v.fallback(numbers, []);
const Vpp = v.object({
  angles: v.pipe(numbers, v.minLength(1)),
  speeds: v.pipe(numbers, v.minLength(1)),
  beat_angle: best,
  beat_vmg: best,
  run_angle: best,
  run_vmg: best,
});

type Point = [twa: number, speedKn: number];

/** Converts a best angle and its VMG to a point of the speed curve; empty if the record lacks them. */
function bestPoint(twa: number | undefined, madeGoodKn: number | undefined): Point[] {
  return twa && madeGoodKn ? [[twa, madeGoodKn / Math.abs(Math.cos(twa * RAD))]] : [];
}

/**
 * Converts a record to a polar; null if its speed table is incomplete or has impossible speeds. The certificate's table lacks the angles close to the wind
 * and dead downwind. So `curves` first adds points there, computed from its best angles and their VMG. Then the speeds at the
 * angles `twa` are interpolated on these curves: at the certificate's own angles, and at those added on both sides.
 */
export function orcEntryToPolar({ name, boat, vpp }: OrcRecord): Polar | null {
  const axes = v.safeParse(Vpp, vpp);
  if (!axes.success) return null;
  const { angles, speeds: tws, beat_angle, beat_vmg, run_angle, run_vmg } = axes.output;
  const table = v.safeParse(
    v.array(v.pipe(numbers, v.length(tws.length))),
    angles.map((angle) => vpp[angle]),
  );
  if (!table.success) return null;
  const rows = table.output;
  const first = angles[0] as number;
  const last = angles.at(-1) as number;

  /** For each wind speed the curve of boat speeds: the certificate's rows, extended by its best angles. */
  const curves = tws.map((_, wind): Point[] => {
    const runAngle = run_angle[wind] ?? 0;
    const runVmg = run_vmg[wind] ?? 0;
    const beyond = RUNNING.filter((angle) => runVmg > 0 && angle > Math.max(runAngle, last));
    return [
      [0, 0],
      ...bestPoint(beat_angle[wind], beat_vmg[wind]).filter(([angle]) => angle < first),
      ...angles.map((angle, row): Point => [angle, rows[row]?.[wind] ?? 0]),
      ...bestPoint(runAngle, runVmg).filter(([angle]) => angle > last),
      ...beyond.flatMap((angle) => bestPoint(angle, runVmg * (1 - RUN_LOSS_PER_DEG * (angle - runAngle)))),
      ...(last < 180 && !runVmg
        ? [[180, RUN_SPEED_FACTOR * (rows.at(-1)?.[wind] ?? 0)] satisfies Point]
        : []),
    ];
  });
  const twa = [
    0,
    ...(beat_vmg.length > 0 ? CLOSE_HAULED.filter((angle) => angle < first) : []),
    ...angles.filter((angle) => angle > 0),
    ...RUNNING.filter((angle) => angle > last && (run_vmg.length > 0 || angle === 180)),
  ];
  const speeds = twa.map((angle) => curves.map((curve) => speedOn(curve, angle)));
  if (!speeds.flat().every((speed) => isPossible('shipKn', speed))) return null;
  const specs = specsOf(boat.sizes);
  return {
    name: `${boat.builder} ${boat.type}`.trim() || name,
    tws,
    twa,
    speeds,
    ...(Object.keys(specs).length > 0 && { boatSpecs: specs }),
  };
}

/** Interpolates the speed at a wind angle. */
function speedOn(curve: readonly Point[], twa: number): number {
  const { low, high, fraction } = bracketIndex(
    curve.map(([angle]) => angle),
    twa,
  );
  const [from, to] = [curve[low]?.[1] ?? 0, curve[high]?.[1] ?? 0];
  return Math.round(100 * (from + (to - from) * fraction)) / 100;
}

function specsOf(sizes: Readonly<Record<string, unknown>>): BoatSpecs {
  const { loa, beam, draft, displacement, main: mainSail, genoa, spinnaker, spinnaker_asym } = sizes;
  const specs = { loa, beam, draft, displacement, mainSail, genoa, spinnaker: spinnaker || spinnaker_asym };
  return Object.fromEntries(Object.entries(specs).filter(([, value]) => positive(value)));
}
