/** Writes GRIB2 messages as NOAA's filter service does: rows from south to north, simple packing. */

/** A field of one quantity at one time. GRIB names the quantity by `discipline`, `category` and `number`. */
export interface GribMessage {
  discipline: number;
  category: number;
  number: number;
  /** Type and value of the level: 103 and 10 for ten metres above the ground. */
  level: [type: number, value: number];
  /** Numbers of the centre and of its process; by default those of NOAA's model GFS. */
  model?: [centre: number, process: number];
  runMs: number;
  forecastHour: number;
  south: number;
  /** From 0 to 360. */
  west: number;
  rows: number;
  columns: number;
  stepDeg: number;
  valueAt(lat: number, lng: number): number | null;
}

const BITS = 16;

/** Encodes integers, each group with its width in octets. Negative ones have GRIB's form: a sign bit, then the magnitude. */
function octets(...fields: [width: number, ...values: number[]][]): number[] {
  return fields.flatMap(([width, ...values]) =>
    values.flatMap((value) => {
      const stored = value < 0 ? 2 ** (8 * width - 1) - value : value;
      return Array.from({ length: width }, (_, i) => Math.floor(stored / 2 ** (8 * (width - 1 - i))) % 256);
    }),
  );
}

function section(number: number, content: ArrayLike<number>): Uint8Array {
  const bytes = new Uint8Array(content.length + 5);
  bytes.set(octets([4, bytes.length], [1, number]));
  bytes.set(content, 5);
  return bytes;
}

function float32(value: number): number[] {
  const view = new DataView(new ArrayBuffer(4));
  view.setFloat32(0, value);
  return [...new Uint8Array(view.buffer)];
}

export function writeGrib(message: GribMessage): Uint8Array {
  const { rows, columns, south, west, stepDeg, model: [centre, process] = [7, 96] } = message;
  const run = new Date(message.runMs);
  const micro = (degrees: number) => Math.round(degrees * 1e6);
  const values = Array.from({ length: rows * columns }, (_, i) =>
    message.valueAt(south + Math.floor(i / columns) * stepDeg, west + (i % columns) * stepDeg),
  );
  const present = values.filter((value) => value !== null);
  const lowest = present.reduce((a, b) => Math.min(a, b), present[0] ?? 0);
  const highest = present.reduce((a, b) => Math.max(a, b), lowest);
  const reference = Math.fround(lowest);
  const power = Math.ceil(Math.log2(Math.max(highest - reference, 1e-3) / (2 ** BITS - 1)));
  const packed = new DataView(new ArrayBuffer(present.length * 2));
  present.forEach((value, i) => {
    packed.setUint16(i * 2, Math.max(0, Math.round((value - reference) / 2 ** power)));
  });
  const bitMap = new Uint8Array(Math.ceil(values.length / 8) + 1);
  values.forEach((value, i) => {
    if (value !== null) bitMap[1 + (i >> 3)] = (bitMap[1 + (i >> 3)] ?? 0) | (128 >> (i & 7));
  });
  const hasAllValues = present.length === values.length;

  const date = [run.getUTCMonth() + 1, run.getUTCDate(), run.getUTCHours(), 0, 0];
  const [level, height] = message.level;
  // Section 1 has the model run, 3 the grid, 4 the quantity, level and hour, 5 the packing, 6 a bit for each point that tells
  // whether it has a value, and 7 the values.
  const sections = [
    section(1, octets([2, centre, 0], [1, 2, 1, 1], [2, run.getUTCFullYear()], [1, ...date, 0, 1])),
    section(
      3,
      octets(
        [1, 0],
        [4, values.length],
        [1, 0, 0],
        [2, 0],
        [1, 6, 0],
        [4, 0],
        [1, 0],
        [4, 0],
        [1, 0],
        [4, 0],
        [4, columns, rows, 0, 0, micro(south), micro(west)],
        [1, 48],
        [4, micro(south + (rows - 1) * stepDeg), micro((west + (columns - 1) * stepDeg) % 360)],
        [4, micro(stepDeg), micro(stepDeg)],
        [1, 64],
      ),
    ),
    section(
      4,
      octets(
        [2, 0, 0],
        [1, message.category, message.number, 2, 0, process],
        [2, 0],
        [1, 0, 1],
        [4, message.forecastHour],
        [1, level, 0],
        [4, height],
        [1, 255, 0],
        [4, 0],
      ),
    ),
    section(5, [
      ...octets([4, present.length], [2, 0]),
      ...float32(reference),
      ...octets([2, power, 0], [1, BITS, 0]),
    ]),
    section(6, hasAllValues ? [255] : bitMap),
    section(7, new Uint8Array(packed.buffer)),
  ];
  const length = 16 + sections.reduce((total, part) => total + part.length, 0) + 4;
  const start = [
    ...new TextEncoder().encode('GRIB'),
    ...octets([2, 0], [1, message.discipline, 2], [8, length]),
  ];
  const bytes = new Uint8Array(length);
  let offset = 0;
  for (const part of [start, ...sections, new TextEncoder().encode('7777')]) {
    bytes.set(part, offset);
    offset += part.length;
  }
  return bytes;
}
