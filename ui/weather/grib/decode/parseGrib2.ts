import { directionOf } from '../../../../common/angles';
import { KNOTS_PER_MPS } from '../../../../common/units';
import { HOUR_MS } from '../../../../common/utcTime';
import { readEdition1 } from './gribEdition1';
import { readEdition2 } from './gribEdition2';
import {
  type GribField,
  type GribFile,
  type GribGrid,
  type GribTimeStep,
  gribStepValidTimeMs,
} from './gribFile';
import { nearestGribNodes } from './gribGrid';
import type { GribMessageField } from './gribMessage';
import type { GribParameterName } from './gribParameters';

/** The words "GRIB" and "7777", with which a message begins and ends. */
const GRIB = 0x47524942;
const END = 0x37373737;

/** Maximum number of values in a file. They take 1.6 GB; more doesn't fit into a page's memory. */
const MAX_VALUES = 400_000_000;
/** Limit for small files. A constant field takes no bytes in a file, so a few damaged ones could claim any number of values. */
const MAX_VALUES_OF_SMALL_FILE = 50_000_000;
/** Limit for larger files, in values for each byte of the file. */
const VALUES_PER_BYTE = 16;

const LONGEST_FORECAST_H = 10 * 366 * 24;

/** Fields by name. Where a file has several of the same name and time, the one with the highest `rank` is used. */
type Decoded = Map<GribParameterName, { rank: number; values: Float32Array }>;

/** All fields for one valid time. Wind and waves can come from different model runs and have different grids. */
interface ValidTime extends Pick<GribTimeStep, 'member'> {
  validMs: number;
  parts: { referenceTime: number; grid: GribGrid; model?: string; decoded: Decoded }[];
}

/** Decodes a GRIB file, of edition 1 too. Other bytes between the messages, as of an e-mail, are skipped. */
export function parseGrib2(bytes: Uint8Array, filename = 'unknown.grb2'): GribFile {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const validTimes = new Map<string, ValidTime>();
  const parameters = new Set<string>();
  const unsupported = new Set<number>();
  let ensembleSize = 0;
  let damaged = false;
  let onOtherGrid = false;
  let valueCount = 0;
  const maxCount = Math.min(MAX_VALUES, Math.max(MAX_VALUES_OF_SMALL_FILE, VALUES_PER_BYTE * bytes.length));

  for (const fields of gribMessages(view)) {
    damaged ||= fields === null;
    // Projected and rotated grids aren't supported; their messages have no fields.
    onOtherGrid ||= fields?.length === 0;
    for (const field of fields ?? []) {
      parameters.add(field.rank < 0 ? 'unknown' : field.name);
      ensembleSize = field.ensembleSize || ensembleSize;
      if (field.unsupportedPacking !== undefined) unsupported.add(field.unsupportedPacking);
      else if (field.rank >= 0) {
        valueCount += field.grid.rows * field.grid.columns;
        if (valueCount > maxCount) throw new Error('The GRIB file holds more values than fit into memory');
        if (!addField(validTimes, field)) damaged = true;
      }
    }
  }

  const timeSteps = [...validTimes.values()].map(toTimeStep);
  if (timeSteps.length === 0 && unsupported.size > 0) throw new Error(unsupportedPackingMessage(unsupported));
  if (timeSteps.length === 0 && damaged) throw new Error('The GRIB file is damaged or cut short');
  timeSteps.sort(
    (a, b) => gribStepValidTimeMs(a) - gribStepValidTimeMs(b) || (a.member ?? 0) - (b.member ?? 0),
  );
  return {
    filename,
    timeSteps,
    parameters: [...parameters],
    ...(ensembleSize > 0 && { ensembleSize }),
    ...((damaged || onOtherGrid || unsupported.size > 0) && { isIncomplete: true }),
  };
}

/** Yields the fields of each message; null for a damaged one. */
function* gribMessages(view: DataView): Generator<GribMessageField[] | null> {
  let offset = 0;
  while (offset + 4 <= view.byteLength) {
    const word = view.getUint32(offset);
    const edition = word === GRIB && offset + 16 <= view.byteLength ? view.getUint8(offset + 7) : 0;
    // "GRIB" alone can also be in the text of an e-mail around the file.
    if (edition !== 1 && edition !== 2) {
      if (word === END && isMessageBoundary(view, offset + 4)) yield null; // the end of a message with a damaged start
      offset++;
      continue;
    }
    // The length has three octets in edition 1, eight in edition 2.
    const length = edition === 1 ? view.getUint32(offset + 4) >>> 8 : Number(view.getBigUint64(offset + 8));
    const isComplete =
      length >= 16 && offset + length <= view.byteLength && view.getUint32(offset + length - 4) === END;
    if (!isComplete) {
      yield null;
      offset += 4;
      continue;
    }
    try {
      yield edition === 1 ? readEdition1(view, offset) : readEdition2(view, offset, length);
    } catch {
      yield null;
    }
    offset += length;
  }
}

/** Whether a message begins at an offset, or the file ends there. */
const isMessageBoundary = (view: DataView, offset: number) =>
  offset === view.byteLength || (offset + 4 <= view.byteLength && view.getUint32(offset) === GRIB);

/** Unpacks a field and adds it to the others of its valid time. Returns false if it is damaged; the time step then lacks it. */
function addField(validTimes: Map<string, ValidTime>, field: GribMessageField): boolean {
  const { referenceTime, forecastHour, member, grid, name, rank } = field;
  const validMs = referenceTime + forecastHour * HOUR_MS;
  const key = `${validMs}_${member}`;
  const validTime = validTimes.get(key) ?? { validMs, member, parts: [] };
  const isSameGrid = (a: GribGrid) =>
    Object.entries(a).every(([k, value]) => value === grid[k as keyof GribGrid]);
  const part: ValidTime['parts'][number] = validTime.parts.find(
    (p) => p.referenceTime === referenceTime && isSameGrid(p.grid),
  ) ?? { referenceTime, grid, decoded: new Map() };
  if (rank < (part.decoded.get(name)?.rank ?? 0)) return true;
  if (Math.abs(forecastHour) > LONGEST_FORECAST_H) return false;
  try {
    part.decoded.set(name, { rank, values: field.unpack() });
  } catch {
    return false;
  }
  if (!validTime.parts.includes(part)) validTime.parts.push(part);
  if (name === 'wind_u' || !part.model) part.model = field.model;
  validTimes.set(key, validTime);
  return true;
}

const OTHER_COMPONENT: Partial<Record<string, GribField>> = { windU: 'windV', windV: 'windU' };

/**
 * Joins all fields for a valid time into one step, each from the newest run that has it. The step has the grid of the wind. A
 * field on another grid is converted: each node gets the value of the nearest one.
 */
function toTimeStep({ validMs, member, parts }: ValidTime): GribTimeStep {
  const newestFirst = parts
    .map(({ decoded, ...part }) => ({ ...part, fields: toFields(decoded) }))
    .sort((a, b) => b.referenceTime - a.referenceTime);
  const windPart = newestFirst.find(({ fields }) => fields.windU) ?? newestFirst[0];
  if (!windPart) throw new Error('A time without any field');
  const { grid, referenceTime, model } = windPart;
  const fields: GribTimeStep['fields'] = {};
  const runs: GribTimeStep['runs'] = {};
  for (const part of newestFirst) {
    const nodes = part.grid === grid ? null : nearestGribNodes(part.grid, grid);
    for (const [name, values] of Object.entries(part.fields)) {
      const field = name as GribField;
      const other = OTHER_COMPONENT[field];
      // Both components of the wind must be from the same run.
      if (fields[field] || (other && fields[other] && runs[other] !== part.referenceTime)) continue;
      fields[field] = nodes ? Float32Array.from(nodes, (n) => values[n] ?? Number.NaN) : values;
      runs[field] = part.referenceTime;
    }
  }
  const isMixed = Object.values(runs).some((run) => run !== referenceTime);
  return {
    referenceTime,
    forecastHour: (validMs - referenceTime) / HOUR_MS,
    ...(model !== undefined && { model }),
    ...(member !== undefined && { member }),
    grid,
    fields,
    ...(isMixed && { runs }),
  };
}

function scaleValues(values: Float32Array | undefined, factor: number): Float32Array | undefined {
  return values?.map((value) => value * factor);
}

/** Converts decoded parameters to the names and units of `GribTimeStep`. */
function toFields(decoded: Decoded): GribTimeStep['fields'] {
  const get = (name: GribParameterName) => decoded.get(name)?.values;
  const waves = get('wave_direction');
  const fields: Record<GribField, Float32Array | undefined> = {
    windU: get('wind_u'),
    windV: get('wind_v'),
    windGust: scaleValues(get('wind_gust'), KNOTS_PER_MPS),
    pressure: scaleValues(get('pressure'), 1 / 100),
    temperature: get('temperature')?.map((kelvin) => kelvin - 273.15),
    waveHeight: get('wave_height'),
    waveDirection: waves,
    wavePeriod: get('wave_period'),
    windWaveHeight: get('wind_wave_height'),
    // Wind waves and swells without their own direction get that of all waves.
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
  const u = get('current_u');
  const v = get('current_v');
  if (!u || !v) {
    const speed = get('current_speed');
    const direction = get('current_direction');
    const hasBoth = speed && direction;
    return {
      oceanCurrentVelocity: hasBoth && scaleValues(speed, KNOTS_PER_MPS),
      oceanCurrentDirection: hasBoth && direction,
    };
  }
  return {
    oceanCurrentVelocity: u.map((east, i) => Math.hypot(east, v[i] as number) * KNOTS_PER_MPS),
    oceanCurrentDirection: u.map((east, i) => directionOf(east, v[i] as number)),
  };
}

/** Callers recognise this error by "unsupported packing template", and show the whole text. */
function unsupportedPackingMessage(templates: ReadonlySet<number>): string {
  const names: Record<number, string> = { 40: 'JPEG2000 compression', 41: 'PNG compression' };
  const list = [...templates].map(String).sort().join(', ');
  const descriptions = [...templates].map((t) => names[t] ?? `unknown template ${t}`).join(', ');
  return (
    `GRIB file uses unsupported packing template(s): ${list} (${descriptions}). ` +
    'This parser supports Templates 0, 2, 3 (simple/complex packing) and 42 (CCSDS). ' +
    'Try downloading via SailDocs or Open-Meteo instead.'
  );
}
