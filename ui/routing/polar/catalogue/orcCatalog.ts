import * as v from 'valibot';
import { RAD } from '../../../../common/angles';
import { bracketIndex } from '../breakpoints';
import type { BoatSpecs, Polar } from '../polar';
import { parsePythonLiteralData } from './pythonLiteral';

const text = v.fallback(v.string(), '');
const figure = v.fallback(v.number(), 0);
const numbers = v.array(v.pipe(v.number(), v.finite()));

/** A certificate: the hull, and how fast she should be. Hardly a field is in every record. */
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
  /** A row of speeds under each angle's own name, and the best angles beside them. */
  vpp: v.fallback(v.record(v.string(), v.unknown()), {}),
});
export type OrcRecord = v.InferOutput<typeof OrcRecord>;

/** A boat as the picker shows her. */
export interface OrcCatalogEntry {
  /** Her place in the file: sail numbers aren't unique. */
  index: number;
  sailnumber: string;
  country: string;
  name: string;
  builder: string;
  type: string;
  /** 0 when unknown, as is the length in metres. */
  year: number;
  loa: number;
}

/** The boats of a catalogue file by their place in it; null where a record tells of none. */
export function readOrcRecords(file: string): (OrcRecord | null)[] {
  const records = v.parse(v.array(v.unknown()), parsed(file));
  return records.map((record) => {
    const read = v.safeParse(OrcRecord, record);
    return read.success ? read.output : null;
  });
}

function parsed(file: string): unknown {
  try {
    return JSON.parse(file);
  } catch {
    return parsePythonLiteralData(file);
  }
}

/** By design, then by name. */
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

/** Certificates begin at 52°, but a boat tacks through less. Between these the best angle of each wind shows. */
const CLOSE_HAULED = [36, 40, 44];
const RUNNING = [160, 170, 180];
/** Of the last row's speed, dead before the wind, for records without a best angle there. */
const RUN_SHARE = 0.85;
/** For each degree beyond the best angle she gains so much less. An estimate: certificates say nothing of a dead run. */
const RUN_LOSS = 0.001;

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

/** The speed that makes good so much at an angle; none where the record doesn't tell it. */
function bestPoint(twa: number | undefined, madeGoodKn: number | undefined): Point[] {
  return twa && madeGoodKn ? [[twa, madeGoodKn / Math.abs(Math.cos(twa * RAD))]] : [];
}

/** The polar of a boat; null when her table isn't whole. */
export function orcEntryToPolar({ name, boat, vpp }: OrcRecord): Polar | null {
  const head = v.safeParse(Vpp, vpp);
  if (!head.success) return null;
  const { angles, speeds: tws, beat_angle, beat_vmg, run_angle, run_vmg } = head.output;
  const table = v.safeParse(
    v.array(v.pipe(numbers, v.length(tws.length))),
    angles.map((angle) => vpp[angle]),
  );
  if (!table.success) return null;
  const rows = table.output;
  const [first, last] = [angles[0] as number, angles.at(-1) as number];

  /** One wind's speeds by angle: the certificate's rows, and its best angles where it has none. */
  const curves = tws.map((_, wind): Point[] => {
    const [run = 0, gained = 0] = [run_angle[wind], run_vmg[wind]];
    const beyond = RUNNING.filter((angle) => gained > 0 && angle > Math.max(run, last));
    return [
      [0, 0],
      ...bestPoint(beat_angle[wind], beat_vmg[wind]).filter(([angle]) => angle < first),
      ...angles.map((angle, row): Point => [angle, rows[row]?.[wind] ?? 0]),
      ...bestPoint(run, gained).filter(([angle]) => angle > last),
      ...beyond.flatMap((angle) => bestPoint(angle, gained * (1 - RUN_LOSS * (angle - run)))),
      ...(last < 180 && !gained ? [[180, RUN_SHARE * (rows.at(-1)?.[wind] ?? 0)] satisfies Point] : []),
    ];
  });
  const twa = [
    0,
    ...(beat_vmg.length > 0 ? CLOSE_HAULED.filter((angle) => angle < first) : []),
    ...angles.filter((angle) => angle > 0),
    ...RUNNING.filter((angle) => angle > last && (run_vmg.length > 0 || angle === 180)),
  ];
  const specs = specsOf(boat.sizes);
  return {
    name: `${boat.builder} ${boat.type}`.trim() || name,
    tws,
    twa,
    speeds: twa.map((angle) => curves.map((curve) => speedOn(curve, angle))),
    ...(Object.keys(specs).length > 0 && { boatSpecs: specs }),
  };
}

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
  const known = { loa, beam, draft, displacement, mainSail, genoa, spinnaker: spinnaker || spinnaker_asym };
  return Object.fromEntries(Object.entries(known).filter(([, value]) => positive(value)));
}
