import { decodeCcsdsAec } from './aec';
import { BitReader } from './bitReader';

/** Unpacks the values of GRIB messages, in the unit of their parameter. NaN where a value is missing. */

/** The supported packings, by the number of their data representation template. */
const UNPACKERS: Record<number, typeof unpackSimple> = {
  0: unpackSimple,
  2: unpackComplex,
  3: unpackComplex,
  42: unpackCcsds,
};

/** Larger than any weather value. Pressures in pascals are the largest. */
const LARGEST_VALUE = 1e6;
/** Some programs write missing values as numbers like 9.999e20. */
const MIN_MISSING = 1e15;

/** Returns NaN for a value that means "missing". Throws for other impossible values, which come from damaged messages. */
function checkMissing(value: number): number {
  if (Math.abs(value) < MIN_MISSING) throw new RangeError(`Damaged: a value of ${value}`);
  return Number.NaN;
}

/** Reads an integer whose top bit is its sign. */
export function gribReadSignMagnitude(view: DataView, offset: number, octets: number): number {
  let value = 0;
  for (let i = 0; i < octets; i++) value = value * 256 + view.getUint8(offset + i);
  const sign = 2 ** (octets * 8 - 1);
  return value >= sign ? sign - value : value;
}

/** Scaling and width of the packed integers. */
export interface GribScaling {
  reference: number;
  binaryScale: number;
  decimalScale: number;
  /** Bits per value. With complex packing, bits per reference value of a group. */
  bits: number;
}

/** Applies Y = (R + X * 2^E) / 10^D to every packed integer X. */
function applyScaling(
  packed: ArrayLike<number>,
  { reference, binaryScale, decimalScale }: GribScaling,
): Float32Array {
  const factor = 2 ** binaryScale;
  const unit = 10 ** -decimalScale;
  const values = new Float32Array(packed.length);
  for (let i = 0; i < values.length; i++) {
    const value = (reference + (packed[i] as number) * factor) * unit;
    values[i] = value <= LARGEST_VALUE && value >= -LARGEST_VALUE ? value : checkMissing(value);
  }
  return values;
}

function constantField(count: number, value: number): Float32Array {
  return new Float32Array(count).fill(Math.abs(value) <= LARGEST_VALUE ? value : checkMissing(value));
}

/** Reads octets 12 to 20 of section 5, which all templates share. */
function readScaling(view: DataView, section5Offset: number): GribScaling {
  return {
    reference: view.getFloat32(section5Offset + 11),
    binaryScale: gribReadSignMagnitude(view, section5Offset + 15, 2),
    decimalScale: gribReadSignMagnitude(view, section5Offset + 17, 2),
    bits: view.getUint8(section5Offset + 19),
  };
}

/** The data of section 7, without its length and number. */
function packedData(view: DataView, section7Offset: number): Uint8Array {
  const length = view.getUint32(section7Offset);
  return new Uint8Array(view.buffer, view.byteOffset + section7Offset + 5, length - 5);
}

/** Simple packing: integers of equal width. */
export function unpackSimple(
  view: DataView,
  section5Offset: number,
  section7Offset: number,
  count: number,
): Float32Array {
  return unpackIntegers(packedData(view, section7Offset), count, readScaling(view, section5Offset));
}

/** Unpacks integers of equal width. With a width of 0 all values equal the reference. */
export function unpackIntegers(bytes: Uint8Array, count: number, scaling: GribScaling): Float32Array {
  if (scaling.bits === 0) return constantField(count, scaling.reference);
  const packed = new Uint32Array(count);
  new BitReader(bytes).addRun(packed, 0, count, scaling.bits);
  return applyScaling(packed, scaling);
}

/** CCSDS packing: integers with adaptive entropy coding. */
export function unpackCcsds(
  view: DataView,
  section5Offset: number,
  section7Offset: number,
  count: number,
): Float32Array {
  const scaling = readScaling(view, section5Offset);
  if (scaling.bits === 0) return constantField(count, scaling.reference);
  const packed = decodeCcsdsAec(packedData(view, section7Offset), {
    bitsPerSample: scaling.bits,
    flags: view.getUint8(section5Offset + 21),
    blockSize: view.getUint8(section5Offset + 22),
    rsi: view.getUint16(section5Offset + 23),
    numSamples: count,
  });
  return applyScaling(packed, scaling);
}

/**
 * Complex packing: groups of values, each with its own reference and width. With template 5.3 they are differences between
 * neighbouring values, and `descriptors` holds the first values and the lowest difference.
 */
export function unpackComplex(
  view: DataView,
  section5Offset: number,
  section7Offset: number,
  count: number,
): Float32Array {
  const scaling = readScaling(view, section5Offset);
  const octet = (number: number) => view.getUint8(section5Offset + number - 1);
  const uint32 = (number: number) => view.getUint32(section5Offset + number - 1);
  const hasDifferences = view.getUint16(section5Offset + 9) === 3;
  const order = hasDifferences ? octet(48) : 0;
  const descriptorOctets = hasDifferences ? octet(49) : 0;
  const missingCodes = Math.min(octet(23), 2);

  const data = packedData(view, section7Offset);
  const reader = new BitReader(data);
  const descriptors = Array.from({ length: order === 1 || order === 2 ? order + 1 : 0 }, (_, i) =>
    gribReadSignMagnitude(
      new DataView(data.buffer, data.byteOffset, data.length),
      i * descriptorOctets,
      descriptorOctets,
    ),
  );
  reader.position = descriptors.length * descriptorOctets * 8;

  const groups = uint32(32);
  if (groups === 0) return constantField(count, scaling.reference);
  if (groups > count) throw new RangeError('More groups than values');
  const readGroups = (width: number) => {
    const values = new Uint32Array(groups);
    reader.addRun(values, 0, groups, width);
    reader.align();
    return values;
  };
  const references = readGroups(scaling.bits);
  const widths = readGroups(octet(37));
  const lengths = readGroups(octet(47));

  const packed = new Float64Array(count);
  let index = 0;
  for (let g = 0; g < groups && index < count; g++) {
    const start = references[g] as number;
    const width = (widths[g] as number) + octet(36);
    const length = g === groups - 1 ? uint32(43) : uint32(38) + (lengths[g] as number) * octet(42);
    const end = Math.min(index + length, count);
    if (missingCodes === 0) {
      packed.fill(start, index, end);
      reader.addRun(packed, index, end, width);
    } else {
      // The highest one or two numbers that fit into a group's width mean "missing".
      const codeBits = width || scaling.bits;
      reader.addRun(packed, index, end, width);
      const firstCode = 2 ** codeBits - missingCodes;
      for (let i = index; i < end; i++) {
        const value = packed[i] as number;
        packed[i] = (width ? value : start) >= firstCode && codeBits > 0 ? Number.NaN : value + start;
      }
    }
    index = end;
  }
  packed.fill(Number.NaN, index);
  if (descriptors.length > 0) undoDifferences(packed, order, descriptors);
  return applyScaling(packed, scaling);
}

/** Restores the values from their differences of first or second order. Missing values are skipped. */
function undoDifferences(packed: Float64Array, order: number, descriptors: readonly number[]) {
  const lowest = descriptors[order] as number;
  let last = 0;
  let beforeLast = 0;
  let count = 0;
  for (let i = 0; i < packed.length; i++) {
    const difference = packed[i] as number;
    if (Number.isNaN(difference)) continue;
    let value: number;
    if (count < order) value = descriptors[count++] as number;
    else if (order === 1) value = last + difference + lowest;
    else value = 2 * last - beforeLast + difference + lowest;
    packed[i] = value;
    beforeLast = last;
    last = value;
  }
}

/** The unpacker for a data representation template; undefined if that isn't supported. */
export function gribUnpacker(templateNumber: number) {
  return UNPACKERS[templateNumber];
}
