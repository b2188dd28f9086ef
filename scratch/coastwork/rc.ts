/*
 * Checks how shores of more than 50,000 points are cut to a box in the north. The first part cuts
 * each with Clipper's rectClip and with its general intersect, and prints areas and long slanted
 * edges to compare with the uncut path. The second part cuts with within, again and again in ever
 * smaller boxes, and reports where the result strays from intersect.
 */
import { readFileSync } from 'node:fs';
import { Clipper, FillRule } from '/work/coast/tools/land/clipper';
import { areaKm2, reversed, shareShores, shoresIn } from '/work/coast/tools/land/shores';
const get = (name: string): Float64Array[] => {
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  let at = 0; return Array.from(lengths, (n) => { at += n; return all.subarray(at - n, at); });
};
const box = { south: 69.7, west: -31.159, north: 75.3, east: -18.841 }; const K = 22224, S = Math.cos(72.5 * Math.PI / 180) * K;
/**
 * y grows to the north, so top, the smaller value, holds the southern edge.
 */
const B = { left: Math.round(box.west * S), right: Math.round(box.east * S), top: Math.round(box.south * K), bottom: Math.round(box.north * K) };
for (const [name, list] of [['coast', get('coast')], ['older', get('older')]] as const) {
  const big = list.filter((s) => s.length > 100000).map((s) => (areaKm2(s) < 0 ? reversed(s) : s));
  for (const { shore } of shoresIn(shareShores(big), name === 'older' ? { south: 69.64, west: -31.4, north: 75.36, east: -18.6 } : box)) {
    // The last point is left out, as a path closes by itself.
    const path = Array.from({ length: shore.length / 2 - 1 }, (_, i) => ({ x: Math.round(shore[2 * i]! * S), y: Math.round(shore[2 * i + 1]! * K) }));
    // Edges along the box are level or upright, so a slanted one over 5000 units, about 0.22
    // degrees of latitude, that is missing from the uncut path points to a wrong cut. The total
    // area is signed, so holes count against it.
    const show = (n: string, r: { x: number; y: number }[][]) => console.log(name, n, r.length, r.map((p) => Clipper.area(p)).reduce((a, b) => a + b, 0), r.flatMap((p) => p.flatMap((a, i) => { const b = p[(i + 1) % p.length]!; return a.x !== b.x && a.y !== b.y && Math.hypot(a.x - b.x, a.y - b.y) > 5000 ? [[a.x / S, a.y / K, b.x / S, b.y / K].map((v) => v.toFixed(2)).join(' ')] : []; })).join(' | '));
    show('path', [path]); show('rectClip', Clipper.rectClip(B, path));
    const frame = [{ x: B.left, y: B.top }, { x: B.right, y: B.top }, { x: B.right, y: B.bottom }, { x: B.left, y: B.bottom }];
    show('intersect', Clipper.intersect([path], [frame], FillRule.NonZero));
  }
}
import { joinedLand } from '/work/coast/tools/land/joinedLand';
import { within } from '/work/coast/tools/land/within';
for (const [name, list] of [['older', get('older')]] as const) {
  const big = list.filter((s) => s.length > 100000).map((s) => (areaKm2(s) < 0 ? reversed(s) : s));
  for (const { shore } of shoresIn(shareShores(big), { south: 69.64, west: -31.4, north: 75.36, east: -18.6 })) {
    const path = Array.from({ length: shore.length / 2 - 1 }, (_, i) => ({ x: Math.round(shore[2 * i]! * S), y: Math.round(shore[2 * i + 1]! * K) }));
    const bad = (r: { x: number; y: number }[][]) => r.flatMap((p) => p.flatMap((a, i) => { const b = p[(i + 1) % p.length]!; return a.x !== b.x && a.y !== b.y && Math.hypot(a.x - b.x, a.y - b.y) > 4000 ? [[a.x / S, a.y / K, b.x / S, b.y / K].map((v) => v.toFixed(2)).join(' ')] : []; })).join(' | ');
    // Cuts the paths to the box widened by 87 units on each side, compares both methods, then does
    // the same for the four quarters. The letters in depth tell the way down: a and b are the
    // southern quarters, c and d the northern, west before east.
    const rec = (box: any, paths: any[], depth: string) => {
      const a = { left: box.left - 87, right: box.right + 87, top: box.top - 87, bottom: box.bottom + 87 };
      const frame = [{ x: a.left, y: a.top }, { x: a.right, y: a.top }, { x: a.right, y: a.bottom }, { x: a.left, y: a.bottom }];
      const parts = within(a, paths), exact = Clipper.intersect(paths, [frame], FillRule.NonZero);
      const [p, q] = [parts, exact].map((r) => r.reduce((s, x) => s + Clipper.area(x), 0)) as [number, number];
      // Small differences in area are let through, since both methods round their crossings to
      // whole units. Long edges are looked for in the parts as well, as errors in area can cancel
      // out.
      if (Math.abs(p - q) > 1000 || bad(parts)) console.log(depth, p - q, bad(parts).slice(0, 200));
      // The depth starts as one letter, so there are four levels with 1 + 4 + 16 + 64 = 85 boxes
      // for each shore.
      if (depth.length > 3) return;
      const x = Math.round((box.left + box.right) / 2), y = Math.round((box.top + box.bottom) / 2);
      // The quarters get the parts already cut and not the whole path, so an error made higher up
      // is carried down. Being widened too, neighbours overlap by 174 units.
      rec({ ...box, right: x, bottom: y }, parts, depth + 'a'); rec({ ...box, left: x, bottom: y }, parts, depth + 'b'); rec({ ...box, right: x, top: y }, parts, depth + 'c'); rec({ ...box, left: x, top: y }, parts, depth + 'd');
    };
    rec(B, [path], 'r');
  }
}
