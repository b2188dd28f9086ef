/*
 * Walks through the sections of a GRIB edition 2 message and lists its fields with name, rank,
 * time and grid. The values stay packed: each field carries an `unpack` function that decodes them
 * from the same view when called. Octets are counted from 1, as in the format's tables, hence the
 * `- 1` in the offsets.
 */
import { HOUR_MS } from '../../../../common/utcTime';
import {
  arrangeGribValues,
  type GribBitMap,
  gribGridFrom,
  readGribBitMap,
  type StoredGrid,
  spreadGribValues,
} from './gribGrid';
import { type GribMessageField, gribModel, gribTime } from './gribMessage';
import { gribReadSignMagnitude, gribUnpacker } from './gribPacking';
import { type GribLevel, gribLevelRank, gribParameterName, MEAN_SEA_LEVEL } from './gribParameters';

/**
 * All 32 bits set: the format's mark for a value that isn't given.
 */
const MISSING_32 = 2 ** 32 - 1;

/** Units of forecast times in milliseconds. Months and years aren't supported. */
const TIME_UNIT_MS: Record<number, number> = {
  0: 60_000,
  1: HOUR_MS,
  2: 24 * HOUR_MS,
  10: 3 * HOUR_MS,
  11: 6 * HOUR_MS,
  12: 12 * HOUR_MS,
  13: 1000,
};

/** Product templates for probabilities and percentiles. */
const PROBABILITIES = [5, 6, 9, 10];
/** Product templates for statistics over ensemble members. */
const OVER_MEMBERS = [2, 3, 4, 12, 13, 14];
/** Codes of the statistics that are means. Others aren't used. */
const MEANS = [0, 1, 6];
/** Product templates for single ensemble members. */
const MEMBERS = [1, 11];
/** The octet with the end of the time span, in product templates that have one. */
const SPAN_END_OCTET: Record<number, number> = { 8: 35, 11: 38, 12: 37 };

/** Reads a time in UTC. */
function readTime(view: DataView, offset: number): number {
  return gribTime(
    view.getUint16(offset),
    view.getUint8(offset + 2),
    view.getUint8(offset + 3),
    view.getUint8(offset + 4),
    view.getUint8(offset + 5),
  );
}

/**
 * Accepts only template 0, a regular grid of latitudes and longitudes, whose node count equals `ni
 * * nj`. For others it returns null, and `readEdition2` then passes over their data.
 */
function readGrid(view: DataView, section: number): StoredGrid | null {
  const long = (octet: number) => view.getUint32(section + octet - 1);
  const template = view.getUint16(section + 12);
  const ni = long(31);
  const nj = long(35);
  if (template !== 0 || ni * nj !== long(7)) return null;
  const basicAngle = long(39);
  // Angles are in millionths of a degree unless the message gives its own unit: 54500000 is 54.5°,
  // and so is 54500 with a basic angle of 1 divided by 1000.
  const unit = basicAngle > 0 && basicAngle < MISSING_32 ? basicAngle / long(43) : 1e-6;
  const angle = (octet: number) => gribReadSignMagnitude(view, section + octet - 1, 4) * unit;
  const distance = (octet: number) => (long(octet) === MISSING_32 ? Number.NaN : long(octet) * unit);
  return {
    ni,
    nj,
    lat1: angle(47),
    lng1: angle(51),
    lat2: angle(56),
    lng2: angle(60),
    dLng: distance(64),
    dLat: distance(68),
    scanningMode: view.getUint8(section + 71),
  };
}

function readLevel(view: DataView, section: number): GribLevel {
  const scale = gribReadSignMagnitude(view, section + 23, 1);
  // The scale is a power of ten to divide by: 1015 with scale 1 is 101.5, and 5 with scale -2 is
  // 500.
  return { type: view.getUint8(section + 22), value: view.getUint32(section + 24) / 10 ** scale };
}

function readProduct(view: DataView, section: number, discipline: number, referenceTime: number) {
  const octet = (number: number) => view.getUint8(section + number - 1);
  const template = view.getUint16(section + 7);
  const category = octet(10);
  const number = octet(11);
  const unitMs = TIME_UNIT_MS[octet(18)];
  // Such a product isn't an error. It becomes 'unknown' with rank -1, so that the other fields of
  // the message can still be read.
  const unusable =
    unitMs === undefined ||
    PROBABILITIES.includes(template) ||
    (OVER_MEMBERS.includes(template) && !MEANS.includes(octet(35)));
  const name = unusable ? 'unknown' : gribParameterName(category, number, discipline);

  const endOctet = SPAN_END_OCTET[template];
  // For a statistic over a time span, the stated time is the span's start. The field is dated to
  // the end instead: a span from hour 0 to hour 6 gets forecast hour 6.
  const spanMs = endOctet ? readTime(view, section + endOctet - 1) - referenceTime : 0;
  const statedMs = gribReadSignMagnitude(view, section + 18, 4) * (unitMs ?? 0);
  const reducedToSea = name === 'pressure' && number === 1;
  const level = reducedToSea ? { type: MEAN_SEA_LEVEL, value: 0 } : readLevel(view, section);
  // Doubling lets the level decide before the kind of value: level rank 2 gives 4 or 5, level rank
  // 3 gives 6 or 7.
  return {
    name,
    // An instantaneous value is preferred to a statistic over the hours before.
    rank: name === 'unknown' ? -1 : gribLevelRank(name, level) * 2 + (endOctet ? 0 : 1),
    forecastHour: (spanMs > 0 ? spanMs : statedMs) / HOUR_MS,
    process: octet(14),
    ...(MEMBERS.includes(template) && { member: octet(36), ensembleSize: octet(37) }),
  };
}

/** Sections that may follow each section; 0 is the start. */
const FOLLOWERS: Record<number, readonly number[]> = {
  0: [1],
  1: [2, 3],
  2: [3],
  3: [4],
  4: [5],
  5: [6],
  6: [7],
  7: [2, 3, 4],
};

/** Reads all fields of one message of GRIB edition 2. Sections 2 to 7 can be repeated; each section 7 completes a field. */
export function readEdition2(view: DataView, start: number, length: number): GribMessageField[] {
  // The message closes with four octets, "7777", which aren't a section.
  const end = start + length - 4;
  const discipline = view.getUint8(start + 6);
  const fields: GribMessageField[] = [];
  // What a section sets stays in force until it is repeated. After sections 3 4 5 6 7, another 4 5
  // 6 7 adds a second field on the same grid.
  let centre = 0;
  let referenceTime = Number.NaN;
  let stored: StoredGrid | null = null;
  let product: ReturnType<typeof readProduct> | null = null;
  let packing = 0;
  let bitMap: GribBitMap | null = null;
  let bitMapKnown = true;

  let previousSection = 0;
  for (let section = start + 16; section < end; ) {
    const sectionLength = view.getUint32(section);
    const number = view.getUint8(section + 4);
    // A length below 5 couldn't even hold the section's own length and number, and a length of 0
    // would keep the loop in place forever.
    if (sectionLength < 5 || section + sectionLength > end) throw new RangeError(`Section ${number} is cut`);
    if (!FOLLOWERS[previousSection]?.includes(number))
      throw new RangeError(`Section ${number} after ${previousSection}`);
    previousSection = number;
    if (number === 1) {
      centre = view.getUint16(section + 5);
      referenceTime = readTime(view, section + 12);
    }
    if (number === 3) stored = readGrid(view, section);
    if (number === 4) product = readProduct(view, section, discipline, referenceTime);
    if (number === 5) packing = section;
    if (number === 6 && stored) {
      const indicator = view.getUint8(section + 5);
      if (indicator === 0) {
        const bytes = new Uint8Array(view.buffer, view.byteOffset + section + 6, sectionLength - 6);
        bitMap = readGribBitMap(bytes, stored.ni * stored.nj);
      }
      // Indicator 254 means the bit-map given earlier in the message, so `bitMap` is left as it
      // is.
      if (indicator === 255) bitMap = null;
      // Other indicators refer to a predefined bit-map that isn't in the file.
      bitMapKnown = indicator === 0 || indicator >= 254;
    }
    if (number === 7 && stored && product && packing) {
      const template = view.getUint16(packing + 9);
      // A copy of the present state. The loop goes on to reassign these variables, and an `unpack`
      // that read them directly would get those of the last field.
      const field = { stored, packing, section, bitMap, bitMapKnown };
      fields.push({
        ...product,
        model: gribModel(centre, product.process),
        referenceTime,
        grid: gribGridFrom(stored),
        ...(!gribUnpacker(template) && { unsupportedPacking: template }),
        unpack: () => unpack(view, field),
      });
    }
    section += sectionLength;
  }
  // Also reached when there are no sections at all, or when a description has no data after it.
  if (previousSection !== 7) throw new RangeError(`The message ends with section ${previousSection}`);
  return fields;
}

interface PackedField {
  stored: StoredGrid;
  /** Offset of section 5, which describes the packing. */
  packing: number;
  /** Offset of section 7, which holds the data. */
  section: number;
  /**
   * Null when every node has a value.
   */
  bitMap: GribBitMap | null;
  bitMapKnown: boolean;
}

function unpack(
  view: DataView,
  { stored, packing, section, bitMap, bitMapKnown }: PackedField,
): Float32Array {
  const unpackData = gribUnpacker(view.getUint16(packing + 9));
  if (!unpackData) throw new Error('This packing is not understood');
  if (!bitMapKnown) throw new Error('The bit-map is not in the file');
  const nodes = stored.ni * stored.nj;
  // Only nodes marked in the bit-map have a stored value. With 6 nodes of which 4 are present, 4
  // values are read and then spread over the 6.
  const values = unpackData(view, packing, section, bitMap ? bitMap.present : nodes);
  return arrangeGribValues(bitMap ? spreadGribValues(values, bitMap, nodes) : values, stored);
}
