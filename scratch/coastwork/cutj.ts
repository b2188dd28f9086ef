// writes tile-NAME.json of what land2 has in a box
import { readFileSync, writeFileSync } from 'node:fs';
const l = readFileSync(`/tmp/coastwork/land2.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
const b = readFileSync(`/tmp/coastwork/land2.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
/**
 * Boxes are given in degrees as south, west, north, east, and scaled by 10007 to match the stored
 * coordinates.
 */
const boxes = process.argv.slice(2).map((a) => { const [name, box] = a.split('='); return { name, box: box!.split(',').map((v) => Number(v) * 10007) as [number, number, number, number], out: [] as number[][] }; });
let at = 0;
// The extent of the ring, for a quick comparison with the boxes.
for (const n of lengths) { const s = all.subarray(at, at + n); at += n; let [x0, x1, y0, y1] = [1e9, -1e9, 1e9, -1e9]; for (let i = 0; i < n; i += 2) { const x = s[i]!, y = s[i + 1]!; if (x < x0) x0 = x; if (x > x1) x1 = x; if (y < y0) y0 = y; if (y > y1) y1 = y; }
  // Rings are written whole, not clipped. One whose extent merely overlaps the box is included,
  // and it can go to several boxes.
  for (const { box, out } of boxes) if (x1 > box[1] && x0 < box[3] && y1 > box[0] && y0 < box[2]) out.push(Array.from(s, (v) => +(v / 10007).toFixed(5))); }
for (const { name, out } of boxes) writeFileSync(`/tmp/coastwork/tile-${name}.json`, JSON.stringify(out));
