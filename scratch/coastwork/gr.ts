/*
 * Runs landIn on shores read from /tmp/coastwork and checks the result in two ways. Shores with no
 * point between latitudes 66 and 79 are dropped first, and the others are packed with shareShores.
 * One tile is timed and searched for long slanted edges; then six tiles are compared, as JSON
 * text, with files saved earlier.
 */
import { readFileSync } from 'node:fs';
import { shiftsBetween } from '/work/coast/tools/land/shifts';
import { landIn } from '/work/coast/tools/land/movedLand';
import { areaKm2, reversed, shareShores } from '/work/coast/tools/land/shores';
import { Clipper } from '/work/coast/tools/land/clipper';
const get = (name: string): Float64Array[] => {
  // The slice copies just this file's bytes, since a Buffer can sit inside a larger pool at an
  // offset that a typed array does not accept.
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  let at = 0; return Array.from(lengths, (n) => { at += n; return all.subarray(at - n, at); });
};
const ok = (s: Float64Array) => { for (let i = 0; i < s.length; i += 2) if (s[i + 1]! > 66 && s[i + 1]! < 79) return true; return false; };
const older = get('older').filter(ok).map((s) => (areaKm2(s) < 0 ? reversed(s) : s));
const coast = get('coast').filter(ok).map((s) => (areaKm2(s) < 0 ? reversed(s) : s));
const dry = get('dry').filter(ok).filter((s) => Math.abs(areaKm2(s)) > 0.05).map(reversed);
const U = 10007;
/**
 * Edges straight up or across are passed over, as cuts along a tile's border look like that. The
 * factor 0.31 is near the cosine of 72 degrees, so 0.2 is measured in degrees of latitude.
 */
const long = (name: string, r: { x: number; y: number }[][], sx: number, sy: number) => { for (const p of r) for (let i = 0; i < p.length; i++) { const a = p[i]!, b = p[(i + 1) % p.length]!; const dx = (b.x - a.x) / sx, dy = (b.y - a.y) / sy; if (dx && dy && Math.hypot(dx * 0.31, dy) > 0.2) console.log(name, p.length, [a.x / sx, a.y / sy, b.x / sx, b.y / sy].map((v) => v.toFixed(3)).join(' ')); } };
(globalThis as any).long = long;
const src = { older: shareShores(older), coast: shareShores(coast), dry: shareShores(dry) }; const find = (t: any) => landIn(src, t);
const t = Date.now(); const land = find({ south: 70, west: -30, north: 75, east: -20 }); console.log((Date.now() - t) / 1000);
long('RESULT', land, U, U);
import { existsSync } from 'node:fs';
for (const [s, w] of [[70, -30], [70, -20], [75, -20], [70, -60], [70, 50], [65, -60]]) {
  const f = `/tmp/coastwork/t2/${s}_${w}.json`; const l = landIn(src, { south: s!, west: w!, north: s! + 5, east: w! + 10 }).map((p) => p.flatMap(({ x, y }) => [x, y]));
  // Equal text needs the same paths in the same order, each with the same starting point.
  console.log(s, w, l.length, JSON.stringify(l) === readFileSync(f, 'utf8'));
}
