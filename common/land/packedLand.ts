import { joinedRings } from './joinedRings';
import { isLakeShore } from './lakes';
import type { Ring } from './landRings';
import { BLOCK_COLS, BLOCKS, eachBlockOn, type ShoresByBlock, sortShores } from './shoresByBlock';

// The built-in coastline as bytes, by blocks of one degree: a program reads only those that it needs.
//
// First come the shores of lakes; then what is land, as the numbers of blocks at sea and on land in turn, by their reference points; then
// the number of bytes of each block, and at last these. A block has the shores within it. Of a shore that leaves it, it has each stretch,
// with the corner before and after. Numbers take seven bits a byte, the lowest first; the sign is the lowest bit.

/** The coastline's grid: 11 m from south to north. No multiple of ten, so that shores don't lie on the edges of the land mask's cells. */
export const UNITS_PER_DEG = 10_007;

/** A ring on the grid, as alternating longitudes and latitudes, without its first point again at the end. */
export type GridRing = readonly number[];

/** What a block has of a shore. */
const PART = { whole: 0, start: 1, further: 2 };
const PARTS = 3;

/** The corners that a further stretch of a shore shares with the one before. */
const SHARED = 2;

interface Stretch {
  part: number;
  /** Place among the stretches of all shores that leave their block. */
  order: number;
  corners: readonly number[];
}

function writer() {
  const bytes: number[] = [];
  const put = (value: number) => {
    let rest = value < 0 ? -2 * value - 1 : 2 * value;
    for (; rest > 127; rest = Math.floor(rest / 128)) bytes.push((rest % 128) + 128);
    bytes.push(rest);
  };
  /** Each corner as its difference from the one before. */
  const putCorners = (corners: GridRing, last: [lng: number, lat: number]) => {
    put(corners.length / 2);
    for (let i = 0; i < corners.length; i += 2)
      for (const axis of [0, 1] as const) {
        put((corners[i + axis] as number) - last[axis]);
        last[axis] = corners[i + axis] as number;
      }
  };
  return { bytes, put, putCorners };
}

/** The south-western corner of a block. */
const cornerOf = (block: number): [lng: number, lat: number] => [
  ((block % BLOCK_COLS) - 180) * UNITS_PER_DEG,
  (Math.floor(block / BLOCK_COLS) - 90) * UNITS_PER_DEG,
];

/** The block that a corner lies in. Those on 180° E and beyond the south pole belong to the last one before. */
const blockAt = (lng: number, lat: number) =>
  Math.max(0, Math.floor(lat / UNITS_PER_DEG) + 90) * BLOCK_COLS +
  Math.min(BLOCK_COLS - 1, Math.floor(lng / UNITS_PER_DEG) + 180);

/** In degrees, as precise as they are everywhere. */
const degrees = (units: number) => Math.fround(units / UNITS_PER_DEG);

/** Divides shores among the blocks. */
function stretchesByBlock(rings: readonly GridRing[]): Stretch[][] {
  const blocks = Array.from({ length: BLOCKS }, (): Stretch[] => []);
  let order = 0;
  for (const ring of rings) {
    let block = blockAt(ring[0] as number, ring[1] as number);
    let corners = ring.slice(0, 2);
    let part = PART.start;
    const put = (to: number, corners: readonly number[]) => {
      blocks[to]?.push({ part, order: order++, corners });
      part = PART.further;
    };
    for (let i = 2; i <= ring.length; i += 2) {
      const at = i % ring.length;
      const leg = [...ring.slice(i - 2, i), ...ring.slice(at, at + 2)] as [number, number, number, number];
      corners.push(leg[2], leg[3]);
      const next = blockAt(leg[2], leg[3]);
      if (next === block) continue;
      put(block, corners);
      eachBlockOn(leg.map(degrees) as typeof leg, (touched) => {
        if (touched !== block && touched !== next) put(touched, leg);
      });
      corners = [...leg];
      block = next;
    }
    if (part === PART.start) blocks[block]?.push({ part: PART.whole, order, corners: ring });
    else put(block, corners);
  }
  return blocks;
}

export function packLand(rings: readonly GridRing[]): Uint8Array {
  const { bytes, put, putCorners } = writer();
  const closed = rings.map((ring) => [...ring, ...ring.slice(0, 2)]);
  const lakes = closed.filter(isLakeShore);
  put(lakes.length);
  for (const lake of lakes) putCorners(lake, [0, 0]);

  const { depths } = sortShores(closed.map((ring) => Float32Array.from(ring, degrees)));
  const onLand = depths.map((depth) => (depth === 0 ? 0 : 1));
  for (let [block, isLand] = [0, 0]; block < BLOCKS; isLand = 1 - isLand) {
    const end = onLand.indexOf(1 - isLand, block);
    put((end < 0 ? BLOCKS : end) - block);
    block = end < 0 ? BLOCKS : end;
  }

  const packed = stretchesByBlock(rings).map((stretches, block) => {
    const { bytes, put, putCorners } = writer();
    const last = cornerOf(block);
    let before = 0;
    for (const { part, order, corners } of stretches) {
      put(part === PART.whole ? part : (order - before) * PARTS + part);
      if (part !== PART.whole) before = order;
      putCorners(corners, last);
    }
    return bytes;
  });
  for (const { length } of packed) put(length);
  return Uint8Array.from([bytes, ...packed].flat());
}

/** The built-in coastline, opened. */
export interface PackedLand extends ShoresByBlock {
  /** See `lakeAt`. */
  lakes: Float32Array;
  /** All shores. Takes much longer than some blocks. */
  rings(): Ring[];
}

/** Opens what `packLand` has packed. */
export function openLand(bytes: Uint8Array): PackedLand {
  let at = 0;
  const next = () => {
    let byte = bytes[at++] as number;
    let value = byte & 127;
    for (let shift = 7; byte > 127; shift += 7) {
      byte = bytes[at++] as number;
      value |= (byte & 127) << shift;
    }
    return (value >>> 1) ^ -(value & 1);
  };
  /** The corners that were read last, in degrees. One array for all, since there are millions. */
  const corners: number[] = [];
  /** Reads corners, and returns the length that they take in `corners`. */
  const readCorners = (last: [lng: number, lat: number]) => {
    const length = 2 * next();
    let [lng, lat] = last;
    for (let i = 0; i < length; i += 2) {
      lng += next();
      lat += next();
      corners[i] = degrees(lng);
      corners[i + 1] = degrees(lat);
    }
    last[0] = lng;
    last[1] = lat;
    return length;
  };

  const lakes = Array.from({ length: next() }, () => {
    const length = readCorners([0, 0]);
    return Float32Array.from(corners.slice(0, length));
  });
  const depths = new Int16Array(BLOCKS);
  for (let [block, isLand] = [0, 0]; block < BLOCKS; isLand = 1 - isLand) {
    const end = block + next();
    depths.fill(isLand, block, end);
    block = end;
  }
  const starts = new Uint32Array(BLOCKS + 1);
  for (let block = 0; block < BLOCKS; block++) starts[block + 1] = (starts[block] as number) + next();
  const first = at;

  /** Reads the shores of a block, each into `corners`. */
  const eachStretch = (block: number, visit: (length: number, part: number, order: number) => void) => {
    const end = first + (starts[block + 1] as number);
    const last = cornerOf(block);
    let order = 0;
    for (at = first + (starts[block] as number); at < end; ) {
      const head = next();
      const part = head % PARTS;
      order += (head - part) / PARTS;
      let length = readCorners(last);
      if (part === PART.whole) {
        corners[length++] = corners[0] as number;
        corners[length++] = corners[1] as number;
      }
      visit(length, part, order);
    }
  };

  return {
    depths,
    lakes: joinedRings(lakes),
    hasShore: (block) => (starts[block] as number) < (starts[block + 1] as number),
    eachSegment(block, visit) {
      eachStretch(block, (length) => {
        for (let i = 2; i < length; i += 2)
          visit(
            corners[i - 2] as number,
            corners[i - 1] as number,
            corners[i] as number,
            corners[i + 1] as number,
          );
      });
    },
    rings() {
      const rings: Ring[] = [];
      const stretches: Stretch[] = [];
      for (let block = 0; block < BLOCKS; block++)
        eachStretch(block, (length, part, order) => {
          if (part === PART.whole) rings.push(Float32Array.from(corners.slice(0, length)));
          else stretches[order] = { part, order, corners: corners.slice(0, length) };
        });
      let ring: number[] = [];
      for (const { part, corners } of stretches) {
        if (part === PART.start && ring.length > 0) rings.push(Float32Array.from(ring));
        if (part === PART.start) ring = [...corners];
        else for (const value of corners.slice(2 * SHARED)) ring.push(value);
      }
      return ring.length > 0 ? [...rings, Float32Array.from(ring)] : rings;
    },
  };
}
