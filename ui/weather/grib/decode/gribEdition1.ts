import {
  arrangeGribValues,
  gribGridFrom,
  readGribBitMap,
  type StoredGrid,
  spreadGribValues,
} from './gribGrid';
import { type GribMessageField, gribModel, gribTime } from './gribMessage';
import { gribReadSignMagnitude, unpackIntegers } from './gribPacking';
import {
  type GribLevel,
  gribEdition1ParameterName,
  gribLevelRank,
  HEIGHT_ABOVE_GROUND,
  MEAN_SEA_LEVEL,
} from './gribParameters';

/** Reads GRIB edition 1, which the forecasts by e-mail come in: regular grids with simple packing. */

const HAS_GRID = 0x80;
const HAS_BIT_MAP = 0x40;
/** Data flags of spherical harmonics and complex packing, which aren't supported. */
const NOT_SIMPLE = 0xc0;

/** Length of each time unit in hours, by its code. */
const TIME_UNIT_HOURS: Record<number, number> = {
  0: 1 / 60,
  1: 1,
  2: 24,
  10: 3,
  11: 6,
  12: 12,
  13: 1 / 4,
  14: 1 / 2,
  254: 1 / 3600,
};

/** Level types with another number in edition 2: mean sea level, and height above ground in metres. */
const LEVEL_TYPES: Record<number, number> = { 102: MEAN_SEA_LEVEL, 105: HEIGHT_ABOVE_GROUND };
/** Level type: height above the sea in metres. */
const ABOVE_SEA = 103;
/**
 * Number of the parameter "pressure reduced to mean sea level" in each table. Its level is the sea, whatever the message says.
 */
const REDUCED_TO_SEA = { 2: 2, 128: 151 } as Record<number, number>;

function readUint24(view: DataView, offset: number): number {
  return view.getUint16(offset) * 256 + view.getUint8(offset + 2);
}

/** Reads an IBM floating point number: a sign, a power of 16 and a fraction of 24 bits. */
function readIbmFloat(view: DataView, offset: number): number {
  const first = view.getUint8(offset);
  const value = (readUint24(view, offset + 1) / 2 ** 24) * 16 ** ((first & 0x7f) - 64);
  return first & 0x80 ? -value : value;
}

function readGrid(view: DataView, section: number): StoredGrid | null {
  const short = (octet: number) => view.getUint16(section + octet - 1);
  const angle = (octet: number) => gribReadSignMagnitude(view, section + octet - 1, 3) / 1000;
  const distance = (octet: number) => (short(octet) === 0xffff ? Number.NaN : short(octet) / 1000);
  if (view.getUint8(section + 5) !== 0 || short(7) === 0xffff) return null;
  return {
    ni: short(7),
    nj: short(9),
    lat1: angle(11),
    lng1: angle(14),
    lat2: angle(18),
    lng2: angle(21),
    dLng: distance(24),
    dLat: distance(26),
    scanningMode: view.getUint8(section + 27),
  };
}

function readForecastHour(octet: (number: number) => number): number | null {
  const unit = TIME_UNIT_HOURS[octet(18)];
  if (unit === undefined) return null;
  const first = octet(19);
  const second = octet(20);
  const range = octet(21);
  if (range === 10) return (first * 256 + second) * unit; // one number in two octets
  // With a range of 2 to 5 the values are for the time from `first` to `second`. Its end is used. A range of 1 means an analysis,
  // which is valid for the time of the run.
  return (range >= 2 && range <= 5 ? second : range === 1 ? 0 : first) * unit;
}

function readLevel(view: DataView, section: number): GribLevel {
  const type = view.getUint8(section + 9);
  const value = view.getUint16(section + 10);
  if (type === ABOVE_SEA && value === 0) return { type: MEAN_SEA_LEVEL, value };
  return { type: LEVEL_TYPES[type] ?? type, value };
}

/** Reads the field of one message. The list is empty if its grid or time unit isn't supported. */
export function readEdition1(view: DataView, start: number): GribMessageField[] {
  const product = start + 8;
  const octet = (number: number) => view.getUint8(product + number - 1);
  const flags = octet(8);
  const forecastHour = readForecastHour(octet);
  let section = product + readUint24(view, product);
  if (!(flags & HAS_GRID) || forecastHour === null) return [];
  const stored = readGrid(view, section);
  if (!stored) return [];
  section += readUint24(view, section);

  const nodes = stored.ni * stored.nj;
  const grid = gribGridFrom(stored);
  const bitMapSection = flags & HAS_BIT_MAP ? section : null;
  if (bitMapSection !== null) section += readUint24(view, section);

  const table = octet(4);
  const number = octet(9);
  const name = gribEdition1ParameterName(table, number);
  const seaLevel = REDUCED_TO_SEA[table <= 3 ? 2 : table] === number; // tables 1 to 3 are versions of the same one
  const level = seaLevel ? { type: MEAN_SEA_LEVEL, value: 0 } : readLevel(view, product);
  return [
    {
      name,
      rank: name === 'unknown' ? -1 : gribLevelRank(name, level) * 2 + 1, // the rank that edition 2 gives to instantaneous values
      model: gribModel(octet(5), octet(6)),
      referenceTime: gribTime((octet(25) - 1) * 100 + octet(13), octet(14), octet(15), octet(16), octet(17)),
      forecastHour,
      grid,
      unpack() {
        const bitMap = bitMapSection === null ? null : readBitMap(view, bitMapSection, nodes);
        const decimalScale = gribReadSignMagnitude(view, product + 26, 2);
        const values = unpackValues(view, section, decimalScale, bitMap?.present ?? nodes);
        return arrangeGribValues(bitMap ? spreadGribValues(values, bitMap, nodes) : values, stored);
      },
    },
  ];
}

function readBitMap(view: DataView, section: number, nodes: number) {
  if (view.getUint16(section + 4) !== 0) throw new Error('The bit-map is not in the file');
  const length = readUint24(view, section) - 6;
  return readGribBitMap(new Uint8Array(view.buffer, view.byteOffset + section + 6, length), nodes);
}

function unpackValues(view: DataView, section: number, decimalScale: number, count: number): Float32Array {
  if (view.getUint8(section + 3) & NOT_SIMPLE) throw new Error('This packing is not understood');
  const bytes = new Uint8Array(view.buffer, view.byteOffset + section + 11, readUint24(view, section) - 11);
  return unpackIntegers(bytes, count, {
    reference: readIbmFloat(view, section + 6),
    binaryScale: gribReadSignMagnitude(view, section + 4, 2),
    decimalScale,
    bits: view.getUint8(section + 10),
  });
}
