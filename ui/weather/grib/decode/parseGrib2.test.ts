/*
 * Checks `parseGrib2` from the bytes of a file down to the values at single nodes. Fixtures in
 * many packings and scan orders hold values that can be computed again from latitude and
 * longitude, so a value at the wrong node shows up like a wrong value. Other tests join, cut or
 * overwrite bytes and expect either the intact messages with `isIncomplete`, or an error. Tests
 * that need a certain level, run or grid build small messages with `writeGrib`.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { writeGrib } from '../../../../tools/standins/gribWriter';
import { type GribTimeStep, gribBounds, gribNodeAt, gribStepLabel } from './gribFile';
import { parseGrib2 } from './parseGrib2';

/** Files written by ecCodes and GDAL, see fixtures/make.py. */
const read = (name: string) => new Uint8Array(readFileSync(new URL(`fixtures/${name}`, import.meta.url)));
const parse = (name: string) => parseGrib2(read(name), name);

/** The values that make.py writes at a position. Nodes for which `isLand` is true have none in the masked files. */
function valueAt(lat: number, lng: number) {
  // Row and column in half degrees, from the north pole and from 180° west. Three rows of every
  // ten and the first 27 of every 81 columns hold the constant 7, the next 27 a ramp from -10 to
  // 19, the last 27 scattered values from -2000 to 2000. At 58° N, 20° W, r is 64 and c is 320;
  // 320 % 81 = 77 falls in the last band, and 3,858,176 % 4001 - 2000 gives -788.
  const r = 2 * (90 - lat);
  const c = 2 * (lng + 180);
  if (r % 10 < 3 || c % 81 < 27) return 7;
  return c % 81 < 54 ? ((r + c) % 30) - 10 : ((r * 7919 + c * 10473) % 4001) - 2000;
}
/**
 * Patches of 2.5° by 3.5°, of which every third along a row or column is land. The corner at 60°
 * N, 20° W is land: 12 + 45 = 57 divides by 3.
 */
const isLand = (lat: number, lng: number) =>
  (Math.floor((90 - lat) / 2.5) + Math.floor((lng + 180) / 3.5)) % 3 === 0;

/**
 * Returns the wrong nodes with the value they should have, so that a failed test prints where the
 * error lies. A masked node must give undefined; NaN would count as wrong.
 */
function wrongNodes(step: GribTimeStep, field: 'windU' | 'windV', masked: boolean): object[] {
  const faults = [];
  for (let row = 0; row < 41; row++) {
    for (let column = 0; column < 81; column++) {
      const node = gribNodeAt(step, row, column);
      const expected = masked && isLand(node.lat, node.lng) ? undefined : valueAt(node.lat, node.lng);
      if (node[field] !== expected) faults.push({ ...node, expected });
    }
  }
  return faults;
}

test.each([
  'simple.grib2',
  'simple-masked.grib2',
  'edition1.grb',
  'edition1-masked.grb',
  'ccsds-12.grib2',
  'ccsds-16.grib2',
  'ccsds-24.grib2',
  'ccsds-masked.grib2',
  'complex-0.grib2',
  'complex-1.grib2',
  'complex-2.grib2',
  'complex-0-masked.grib2',
  'complex-1-masked.grib2',
  'complex-2-masked.grib2',
  'order-south.grib2',
  'order-east.grib2',
  'order-columns.grib2',
  'order-south-columns.grib2',
  'order-fro.grib2',
])('%s is read with every value at its node', (name) => {
  const [step] = parse(name).timeSteps as [GribTimeStep];
  expect(gribBounds(step)).toEqual({ south: 40, west: -20, north: 60, east: 20 });
  expect(wrongNodes(step, 'windU', name.includes('masked'))).toEqual([]);
});

test('a message with two fields has both, the second with the bit-map of the first', () => {
  const { timeSteps, parameters } = parse('several.grib2');
  expect(parameters).toEqual(['wind_u', 'wind_v']);
  expect(wrongNodes(timeSteps[0] as GribTimeStep, 'windU', true)).toEqual([]);
  // A field with a bit-map stores values for the present nodes alone. Without the map of the first
  // field, the values of the second would land on the wrong nodes.
  expect(wrongNodes(timeSteps[0] as GribTimeStep, 'windV', true)).toEqual([]);
});

test('each parameter is taken from the right level, with its valid time', () => {
  const { timeSteps, parameters } = parse('forecast.grib2');
  expect(timeSteps.map(gribStepLabel)).toEqual(['2027-01-01 00:00']);
  expect(parameters).toEqual([
    'wind_u',
    'wind_v',
    'unknown', // a field that the parser has no name for
    'wind_gust',
    'pressure',
    'wave_height',
    'swell_height',
  ]);
  const [step] = timeSteps as [GribTimeStep];
  expect(gribBounds(step)).toEqual({ south: 50, west: 178, north: 51, east: 180 });
  // The components stay in m/s, but speed and gust are in knots: hypot(5, 4) = 6.4 m/s is 12.4
  // knots. Both components are negative, so the wind comes from the northeast, at atan2(5, 4) =
  // 51°. Column 2 lies at 178 + 2 = 180°, which a node gives as -180 although the bounds above say
  // 180.
  const node = {
    lat: 51,
    lng: -180,
    windU: -5,
    windV: -4,
    windSpeed: 12.4,
    windDir: 51,
    windGust: 19.4,
    pressure: 1020.3,
    waveHeight: 2.5,
    swellHeight: 2,
  };
  expect(gribNodeAt(step, 0, 2)).toEqual(node);
});

test('each ensemble member has its own time step, in order', () => {
  const { timeSteps, ensembleSize } = parse('members.grib2');
  expect(ensembleSize).toBe(3);
  // The wind of each member equals its number, so values in another member's step would show. All
  // three have to stay apart even where their valid time is the same.
  expect(timeSteps.map((s) => [s.member, gribNodeAt(s, 0, 0).windU])).toEqual([
    [0, 0],
    [1, 1],
    [2, 2],
  ]);
});

const join = (...parts: Uint8Array[]) => Uint8Array.from(parts.flatMap((part) => [...part]));
const encode = (string: string) => new TextEncoder().encode(string);

test.each([
  {
    why: 'mail text around them',
    // The word "GRIB" in the subject must not count as a damaged message. The byte 7 places after
    // its start, where the edition would be, is the "d" of "data", so the parser moves on.
    bytes: () => join(encode('Subject: GRIB 2 data\n\n'), read('simple.grib2'), encode('\nbye')),
    isIncomplete: false,
  },
  {
    why: 'a message before them that was cut',
    // The length in the cut header leads to a place without "7777". The parser then goes on
    // searching just behind the word "GRIB" instead of skipping that length, or it could miss the
    // intact message.
    bytes: () => join(read('simple.grib2').slice(0, 900), read('ccsds-12.grib2')),
    isIncomplete: true,
  },
  {
    why: 'a message after them that was cut',
    bytes: () => join(read('simple.grib2'), read('forecast.grib2').slice(0, 100)),
    isIncomplete: true,
  },
  {
    why: 'an unknown packing beside them',
    // Nothing is damaged here: a field that can't be unpacked is enough to make the file
    // incomplete, as long as another one gives a time step.
    bytes: () => join(read('png.grib2'), read('simple.grib2')),
    isIncomplete: true,
  },
])('intact messages are read in spite of $why', ({ bytes, isIncomplete }) => {
  const file = parseGrib2(bytes());
  expect(wrongNodes(file.timeSteps[0] as GribTimeStep, 'windU', false)).toEqual([]);
  expect(file.isIncomplete ?? false).toBe(isIncomplete);
});

/** A field of one constant value, which needs no data, on a grid of 65,535 by 65,535 nodes. */
function gigantic() {
  const bytes = read('members.grib2').slice(0, 182);
  // Section 3 follows section 0 with 16 bytes and section 1 with 21. Numbers have their highest
  // byte first: 0xfffe0001 is 65,535², the count of nodes, which has to agree with the two sides
  // set below.
  const section3 = 16 + 21;
  bytes.set([0xff, 0xfe, 0, 1], section3 + 6);
  bytes.set([0, 0, 0xff, 0xff, 0, 0, 0xff, 0xff], section3 + 30);
  return bytes;
}

test.each([
  {
    why: 'unknown packings',
    bytes: join(read('png.grib2'), read('jpeg2000.grib2')),
    // The template numbers are sorted, but the names in brackets are in the order of the file.
    message:
      'GRIB file uses unsupported packing template(s): 40, 41 (PNG compression, JPEG2000 compression). ' +
      'This parser supports Templates 0, 2, 3 (simple/complex packing) and 42 (CCSDS). ' +
      'Try downloading via SailDocs or Open-Meteo instead.',
  },
  { why: 'a truncated file', bytes: read('simple.grib2').slice(0, 2000), message: 'damaged or cut short' },
  { why: 'a gigantic grid', bytes: gigantic(), message: 'damaged or cut short' },
])('the error for $why has a clear message', ({ bytes, message }) => {
  // A string given to `toThrow` has to be part of the message, not all of it.
  expect(() => parseGrib2(bytes)).toThrow(message);
});

/** Reads each file 280 times, each time with another byte damaged. */
test.each(['simple.grib2', 'complex-2.grib2', 'ccsds-masked.grib2', 'edition1.grb', 'several.grib2'])(
  'whichever of the first 280 bytes of %s is damaged, the steps that are read have a possible time and place',
  (name) => {
    const intactBytes = read(name);
    for (let index = 0; index < 280; index++) {
      const bytes = intactBytes.slice();
      bytes[index] = 0x7b;
      // Emptied for each damaged byte, so that steps of the previous round aren't checked again
      // after an error.
      let steps: GribTimeStep[] = [];
      try {
        steps = parseGrib2(bytes).timeSteps;
      } catch (error) {
        // The error about too many values would fail here, as would a RangeError from reading
        // outside the file. Damage to the values themselves can go unnoticed, which is why only
        // time and place are checked below.
        expect(String(error)).toMatch(/damaged|unsupported/);
      }
      for (const step of steps) {
        expect(gribStepLabel(step)).toMatch(/^\d{4}-/);
        const { south, north, east } = gribBounds(step);
        expect(south >= -90 && north <= 90 && Number.isFinite(east)).toBe(true);
      }
    }
  },
);

// With a damaged first word or edition no message seems to begin. It is noticed by its "7777", if
// the file ends or another message begins right after that. The byte at 9 makes the length
// enormous, and the one at 28 is the high byte of the year, which becomes 31,488 or later.
test.each([
  ['first word', 1],
  ['edition', 7],
  ['length', 9],
  ['section number', 20],
  ['year', 28],
  ['end', 5160],
])('a message with a damaged %s counts as damaged, alone and among others', (_, offset) => {
  const bytes = read('simple.grib2');
  bytes[offset] = 0x7b;
  expect(() => parseGrib2(bytes)).toThrow('damaged');
  expect(parseGrib2(join(bytes, read('simple.grib2')))).toMatchObject({ isIncomplete: true });
});

test('a small file that claims 64 million nodes throws an error before it fills the memory', () => {
  const grid = { south: 0, west: 0, rows: 2, columns: 2, stepDeg: 0.001 };
  // GRIB's codes for the eastward wind, 10 m above the ground.
  const wind = { discipline: 0, category: 2, number: 2, level: [103, 10] as [number, number] };
  // A small Buffer can be a slice of a larger shared memory block, so this also needs `parseGrib2`
  // to respect `byteOffset`.
  const file = Buffer.from(writeGrib({ ...wind, ...grid, runMs: 0, forecastHour: 3, valueAt: () => 5 }));
  const section = 16 + file.readUInt32BE(16); // offset of section 3, the grid, which follows sections 0 and 1
  const count = 6;
  const columns = 30;
  const rows = 34;
  const north = 46;
  const east = 59;
  // Count, sides and corners are changed together, so that the grid stays consistent and the limit
  // on values is what stops it. Corners are in millionths of a degree: 7,999 steps of 0.001° make
  // 7.999°. The 64 million nodes exceed the 50 million allowed for a small file.
  file.writeUInt32BE(8000 ** 2, section + count);
  for (const octet of [columns, rows]) file.writeUInt32BE(8000, section + octet);
  for (const octet of [north, east]) file.writeUInt32BE(7_999_000, section + octet);
  expect(() => parseGrib2(file)).toThrow('more values than fit');
});

test('a file without a GRIB message has no time steps', () => {
  // No error, because nothing was damaged or unsupported; callers have to check for an empty list
  // themselves.
  expect(parseGrib2(encode('<html>No such run</html>'), 'a.grb')).toEqual({
    filename: 'a.grb',
    timeSteps: [],
    parameters: [],
  });
});

test("the air's temperature is in degrees Celsius, and isn't mixed up with the sea's", () => {
  const temperature = { discipline: 0, category: 0, number: 0, runMs: 0, forecastHour: 0 };
  const grid = { south: 50, west: 330, rows: 2, columns: 2, stepDeg: 1 };
  // Level 1 is the surface, level 103 a height above it: here 2 m.
  const ofSea = writeGrib({ ...temperature, ...grid, level: [1, 0], valueAt: () => 288 });
  const ofAir = writeGrib({ ...temperature, ...grid, level: [103, 2], valueAt: () => 281.15 });
  expect(parseGrib2(ofSea).timeSteps).toEqual([]);
  const [step] = parseGrib2(new Uint8Array([...ofSea, ...ofAir])).timeSteps as [GribTimeStep];
  // 281.15 - 273.15 = 8. A Float32Array can't hold 281.15 exactly, so the exact 8 depends on
  // rounding when the node is read.
  expect(gribNodeAt(step, 0, 0).temperature).toBe(8);
});

test('wind and waves of different runs and grids become one time step on the grid of the wind', () => {
  const HOUR_MS = 3_600_000;
  const wind = { discipline: 0, category: 2, level: [103, 10] as [number, number] };
  const fine = { south: 50, west: 330, rows: 5, columns: 5, stepDeg: 0.25 };
  const waves = { discipline: 10, category: 0, number: 3, level: [1, 0] as [number, number] };
  const coarse = { south: 50, west: 330, rows: 2, columns: 2, stepDeg: 1 };
  // Both components are written, since a step takes them from the same run.
  const ofRun = (runMs: number, forecastHour: number, u: number) =>
    // Codes of the eastward and the northward wind.
    [2, 3].map((number) => writeGrib({ ...wind, ...fine, number, runMs, forecastHour, valueAt: () => u }));
  // All messages are valid at 09:00: 6 + 3 and 0 + 9 hours. The newer wind stands between older
  // messages, so its place in the file can't be what selects it.
  const { timeSteps } = parseGrib2(
    join(
      writeGrib({ ...waves, ...coarse, runMs: 0, forecastHour: 9, valueAt: () => 5 }),
      ...ofRun(6 * HOUR_MS, 3, -10),
      ...ofRun(0, 9, -2),
    ),
  );
  expect(timeSteps).toMatchObject([
    { referenceTime: 6 * HOUR_MS, forecastHour: 3, grid: { rows: 5, columns: 5 }, runs: { waveHeight: 0 } },
  ]);
  // -10 is the wind of the newer run. The node lies halfway between the coarse wave nodes, but
  // they all hold 5, so it doesn't matter which one counts as nearest.
  expect(gribNodeAt(timeSteps[0] as GribTimeStep, 2, 2)).toMatchObject({ windU: -10, waveHeight: 5 });
});
