import { directionOf } from '../../../../common/compass';
import { KNOTS_PER_MPS } from '../../../../common/units';
import { readEdition1 } from './gribEdition1';
import { readEdition2 } from './gribEdition2';
import type { GribField, GribFile, GribGrid, GribTimeStep } from './gribFile';
import { nearestGribNodes } from './gribGrid';
import type { GribMessageField } from './gribMessage';
import type { GribParameterName } from './gribParameters';

const GRIB = 0x47524942;
const END = 0x37373737;

/** More would not fit into a page's memory: 1.6 GB of values. */
const MAX_VALUES = 400_000_000;

/** What lies beyond these was never measured or forecast: the message is damaged. Pressures in pascals are the largest. */
const LARGEST_VALUE = 1e6;
const LONGEST_FORECAST_H = 10 * 366 * 24;

type Decoded = Map<GribParameterName, { rank: number; values: Float32Array }>;

/** What a file tells about one time, on each of the grids it uses for it. */
interface Moment extends Pick<GribTimeStep, 'referenceTime' | 'forecastHour' | 'member'> {
  grids: { grid: GribGrid; decoded: Decoded }[];
}

/** Reads GRIB messages of both editions, whatever stands between them. */
export function parseGrib2(bytes: Uint8Array, filename = 'unknown.grb2'): GribFile {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const moments = new Map<string, Moment>();
  const parameters = new Set<string>();
  const unsupported = new Set<number>();
  let ensembleSize = 0;
  let damaged = false;
  let valueCount = 0;

  for (const found of gribMessages(view)) {
    damaged ||= found === null;
    for (const field of found ?? []) {
      parameters.add(field.rank < 0 ? 'unknown' : field.name);
      ensembleSize = field.ensembleSize || ensembleSize;
      if (field.unsupportedPacking !== undefined) unsupported.add(field.unsupportedPacking);
      else if (field.rank >= 0) {
        valueCount += field.grid.rows * field.grid.columns;
        if (valueCount > MAX_VALUES) throw new Error('The GRIB file holds more values than fit into memory');
        if (!keepField(moments, field)) damaged = true;
      }
    }
  }

  const timeSteps = [...moments.values()].map(toTimeStep);
  if (timeSteps.length === 0 && unsupported.size > 0) throw new Error(unsupportedPackingMessage(unsupported));
  if (timeSteps.length === 0 && damaged) throw new Error('The GRIB file is damaged or cut short');
  timeSteps.sort((a, b) => a.forecastHour - b.forecastHour || (a.member ?? 0) - (b.member ?? 0));
  return {
    filename,
    timeSteps,
    parameters: [...parameters],
    ...(ensembleSize > 0 && { ensembleSize }),
    ...((damaged || unsupported.size > 0) && { isIncomplete: true }),
  };
}

/** The fields of each message in turn; null for one that is cut or makes no sense. */
function* gribMessages(view: DataView): Generator<GribMessageField[] | null> {
  let at = 0;
  while (at + 4 <= view.byteLength) {
    const word = view.getUint32(at);
    const edition = word === GRIB && at + 16 <= view.byteLength ? view.getUint8(at + 7) : 0;
    // The word alone also stands in the mail around a file.
    if (edition !== 1 && edition !== 2) {
      if (word === END && isAtBorder(view, at + 4)) yield null; // the end of a message whose start is damaged
      at++;
      continue;
    }
    // Edition 1 has room for three octets of length, edition 2 for eight.
    const length = edition === 1 ? view.getUint32(at + 4) >>> 8 : Number(view.getBigUint64(at + 8));
    const whole = length >= 16 && at + length <= view.byteLength && view.getUint32(at + length - 4) === END;
    if (!whole) {
      yield null;
      at += 4;
      continue;
    }
    try {
      yield edition === 1 ? readEdition1(view, at) : readEdition2(view, at, length);
    } catch {
      yield null;
    }
    at += length;
  }
}

/** Whether another message begins there, or nothing follows. */
const isAtBorder = (view: DataView, at: number) =>
  at === view.byteLength || (at + 4 <= view.byteLength && view.getUint32(at) === GRIB);

/** False when its data can't be unpacked or make no sense; the time step then goes without that field. */
function keepField(moments: Map<string, Moment>, field: GribMessageField): boolean {
  const { referenceTime, forecastHour, member, grid, name, rank } = field;
  const key = `${referenceTime}_${forecastHour}_${member}`;
  const moment = moments.get(key) ?? { referenceTime, forecastHour, member, grids: [] };
  const same = (a: GribGrid) => Object.entries(a).every(([k, value]) => value === grid[k as keyof GribGrid]);
  const entry = moment.grids.find((g) => same(g.grid)) ?? { grid, decoded: new Map() };
  if (rank < (entry.decoded.get(name)?.rank ?? 0)) return true;
  if (Math.abs(forecastHour) > LONGEST_FORECAST_H) return false;
  try {
    const values = field.unpack();
    if (values.some((value) => Math.abs(value) > LARGEST_VALUE)) return false;
    entry.decoded.set(name, { rank, values });
  } catch {
    return false;
  }
  if (!moment.grids.includes(entry)) moment.grids.push(entry);
  moments.set(key, moment);
  return true;
}

/** All fields of a time on its first grid; those of another grid come from the nearest node there. */
function toTimeStep({ grids, member, ...time }: Moment): GribTimeStep {
  const [first, ...others] = grids.map(({ grid, decoded }) => ({ grid, fields: toFields(decoded) }));
  if (!first) throw new Error('A time without any grid');
  for (const other of others) {
    const nodes = nearestGribNodes(other.grid, first.grid);
    for (const [field, values] of Object.entries(other.fields)) {
      first.fields[field as GribField] ??= Float32Array.from(nodes, (n) => values[n] ?? Number.NaN);
    }
  }
  return { ...time, ...(member !== undefined && { member }), ...first };
}

function times(values: Float32Array | undefined, factor: number): Float32Array | undefined {
  return values?.map((value) => value * factor);
}

/** The fields under the names and in the units that forecast files use. */
function toFields(decoded: Decoded): GribTimeStep['fields'] {
  const get = (name: GribParameterName) => decoded.get(name)?.values;
  const waves = get('wave_direction');
  const fields: Record<GribField, Float32Array | undefined> = {
    windU: get('wind_u'),
    windV: get('wind_v'),
    windGust: times(get('wind_gust'), KNOTS_PER_MPS),
    pressure: times(get('pressure'), 1 / 100),
    temperature: get('temperature')?.map((kelvin) => kelvin - 273.15),
    waveHeight: get('wave_height'),
    waveDirection: waves,
    wavePeriod: get('wave_period'),
    windWaveHeight: get('wind_wave_height'),
    // A part of the waves that has no direction of its own goes with them all.
    windWaveDirection: get('wind_wave_direction') ?? (get('wind_wave_height') && waves),
    windWavePeriod: get('wind_wave_period'),
    swellHeight: get('swell_height'),
    swellDirection: get('swell_direction') ?? (get('swell_height') && waves),
    swellPeriod: get('swell_period'),
    secondarySwellHeight: get('secondary_swell_height'),
    secondarySwellDirection: get('secondary_swell_direction') ?? (get('secondary_swell_height') && waves),
    secondarySwellPeriod: get('secondary_swell_period'),
    ...currents(decoded),
    seaLevelHeight: undefined,
  };
  return Object.fromEntries(Object.entries(fields).filter(([, values]) => values));
}

function currents(decoded: Decoded) {
  const get = (name: GribParameterName) => decoded.get(name)?.values;
  const [u, v] = [get('current_u'), get('current_v')];
  if (!u || !v) {
    const [speed, direction] = [get('current_speed'), get('current_direction')];
    const whole = speed && direction;
    return {
      oceanCurrentVelocity: whole && times(speed, KNOTS_PER_MPS),
      oceanCurrentDirection: whole && direction,
    };
  }
  return {
    oceanCurrentVelocity: u.map((east, i) => Math.hypot(east, v[i] as number) * KNOTS_PER_MPS),
    oceanCurrentDirection: u.map((east, i) => directionOf(east, v[i] as number)),
  };
}

/** Callers know this failure by the words "unsupported packing template" and show the whole text. */
function unsupportedPackingMessage(templates: ReadonlySet<number>): string {
  const names: Record<number, string> = { 40: 'JPEG2000 compression', 41: 'PNG compression' };
  const list = [...templates].map(String).sort().join(', ');
  const told = [...templates].map((t) => names[t] ?? `unknown template ${t}`).join(', ');
  return (
    `GRIB file uses unsupported packing template(s): ${list} (${told}). ` +
    'This parser supports Templates 0, 2, 3 (simple/complex packing) and 42 (CCSDS). ' +
    'Try downloading via SailDocs or Open-Meteo instead.'
  );
}
