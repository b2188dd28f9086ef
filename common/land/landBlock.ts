import { BANDS, type Block, bandOf, CELLS, cellOf, colOf, LAND, type LandMask, rowOf, SEA } from './landMask';
import { HAIR, lngAt, REFERENCE, type ShoresByBlock } from './shoresByBlock';

/** The cells of a block whose reference points lie on land. `turns` tells where a shore lies between one and the next. */
function cellsOnLand(isLand: number, turns: Uint8Array): Uint8Array {
  const inside = new Uint8Array(CELLS);
  for (let cell = 0; cell < CELLS; cell++) {
    const before = cell % 10 > 0 ? cell - 1 : cell - 10;
    inside[cell] = (before < 0 ? isLand : (inside[before] as number)) ^ (turns[cell] as number);
  }
  return inside;
}

/** Makes a block of the given shores. What lies in an odd number of them is land. */
export function blockOfShores(shores: readonly ShoresByBlock[], index: number): Block {
  const isLand = shores.reduce((land, { inside }) => land ^ (inside[index] as number), 0);
  if (!shores.some((some) => some.hasShore(index))) return isLand ? LAND : SEA;
  const [south, west] = [Math.floor(index / 360) - 90, (index % 360) - 180];
  const [firstRow, firstCol] = [(south + 90) * 10, (west + 180) * 10];
  const meridian = west + REFERENCE.x / 10;
  const turns = new Uint8Array(CELLS);
  const toggle = (row: number, col: number) => {
    if (row < 10 && col < 10) turns[row * 10 + col] = 1 - (turns[row * 10 + col] as number);
  };

  // Counting sort: `ends` first holds each band's number of segments, then the index after its last one. Storing a
  // segment lowers that index by one, so in the end it is the index of the first segment.
  const ends = new Uint32Array(CELLS * BANDS);
  const segments: number[] = [];
  /** The band and the segment of each piece. */
  const pieces: number[] = [];
  const add = (x1: number, y1: number, x2: number, y2: number) => {
    const segment = segments.length;
    segments.push(x1, y1, x2, y2);
    const [low, high] = [Math.min(y1, y2), Math.max(y1, y2)];
    const lastRow = Math.min(firstRow + 9, rowOf(high + HAIR));
    for (let row = Math.max(firstRow, rowOf(low - HAIR)); row <= lastRow; row++) {
      const a = lngAt(x1, y1, x2, y2, row / 10 - 90);
      const b = lngAt(x1, y1, x2, y2, (row + 1) / 10 - 90);
      const lastCol = Math.min(firstCol + 9, colOf(Math.max(a, b) + HAIR));
      for (let col = Math.max(firstCol, colOf(Math.min(a, b) - HAIR)); col <= lastCol; col++) {
        const band = cellOf(row, col) * BANDS + bandOf(low, row);
        ends[band] = (ends[band] as number) + 1;
        pieces.push(band, segment);
      }
    }
    const endRow = Math.min(10, Math.ceil((high - south) * 10 - REFERENCE.y));
    for (let row = Math.max(0, Math.ceil((low - south) * 10 - REFERENCE.y)); row < endRow; row++) {
      const lng = lngAt(x1, y1, x2, y2, south + (row + REFERENCE.y) / 10);
      const col = Math.ceil((lng - west) * 10 - REFERENCE.x);
      if (col > 0) toggle(row, col);
    }
    if (x1 < meridian !== x2 < meridian) {
      const row = Math.ceil((lngAt(y1, x1, y2, x2, meridian) - south) * 10 - REFERENCE.y);
      if (row > 0) toggle(row, 0);
    }
  };
  for (const some of shores) some.eachSegment(index, add);

  for (let band = 1; band < ends.length; band++)
    ends[band] = (ends[band] as number) + (ends[band - 1] as number);
  const starts = new Uint32Array(CELLS + 1);
  for (let cell = 1; cell <= CELLS; cell++) starts[cell] = ends[cell * BANDS - 1] as number;
  const shore = new Float32Array(pieces.length * 2);
  for (let i = 0; i < pieces.length; i += 2) {
    const [band, segment] = [pieces[i] as number, pieces[i + 1] as number];
    const piece = (ends[band] as number) - 1;
    ends[band] = piece;
    for (let k = 0; k < 4; k++) shore[piece * 4 + k] = segments[segment + k] as number;
  }
  return { starts, inside: cellsOnLand(isLand, turns), shore, squares: new Uint8Array(CELLS * 16) };
}

export const noBlocks = () => new Array<Block | undefined>(180 * 360);

export const landMaskOf = (shores: ShoresByBlock, lakes: Float32Array = new Float32Array()): LandMask => ({
  blocks: noBlocks(),
  makeBlock: (index) => blockOfShores([shores], index),
  shores: [shores],
  lakes,
});
