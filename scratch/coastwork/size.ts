/*
 * Counts, for each land file given after the region, its rings, those with points in the region,
 * and these points. The region is given as south,west,north,east.
 */
import { readFileSync } from 'node:fs'; import { inflateRawSync, deflateRawSync } from 'node:zlib';
import { unpackLand, packLand, UNITS_PER_DEG } from '/work/coast/common/land/packedLand';
const [s, w, n, e] = process.argv[2]!.split(',').map(Number) as any;
for (const f of process.argv.slice(3)) { const r = unpackLand(inflateRawSync(readFileSync(f)));
 // The loop stops before the last point, which repeats the first and would count twice. Points
 // exactly on the border do not count.
 let p = 0, k = 0; const inr: number[][] = []; for (const x of r) { let m = 0; for (let i = 0; i < x.length - 2; i += 2) if (x[i]! > w && x[i]! < e && x[i + 1]! > s && x[i + 1]! < n) m++; p += m; if (m) { k++; inr.push(Array.from(x.subarray(0, -2), (v) => Math.round(v * UNITS_PER_DEG))); } }
 console.log(f, r.length, 'rings', k, 'in region', p, 'points'); }
