/*
 * Looks for small islands of the old land that the new land lacks and adds them to it. An old ring
 * is a candidate if it lies clear of the new land; if a new ring of the same size is close by, it
 * counts as a twin and is left out. The rest are packed with the new rings into w5.bin, which is
 * read back to print the clearances at known islands, after and before.
 */
import { readFileSync, writeFileSync } from 'node:fs'; import { deflateRawSync, inflateRawSync } from 'node:zlib';
import { buildLandMask, isLandIn } from '/work/coast/common/land/landMask'; import { packLand, unpackLand, UNITS_PER_DEG as U } from '/work/coast/common/land/packedLand';
import { clearanceNm } from '/work/coast/common/land/clearance';
const read = (f: string) => unpackLand(inflateRawSync(readFileSync(f)));
const [old, now] = [read('/tmp/coastwork/old.bin'), read('/tmp/coastwork/w3.bin')]; const mask = buildLandMask(now) as any;
const box = (r: Float32Array) => { let [w, e, s, n] = [1e9, -1e9, 1e9, -1e9]; for (let i = 0; i < r.length; i += 2) { w = Math.min(w, r[i]!); e = Math.max(e, r[i]!); s = Math.min(s, r[i + 1]!); n = Math.max(n, r[i + 1]!); } return { w, e, s, n }; };
const cells = new Map<string, { w: number; e: number; s: number; n: number }[]>(); const key = (x: number, y: number) => `${Math.floor(x * 20)} ${Math.floor(y * 20)}`;
for (const r of now) { const b = box(r); if (b.e - b.w > 0.2) continue; const k = key((b.w + b.e) / 2, (b.s + b.n) / 2); cells.set(k, [...(cells.get(k) ?? []), b]); }
const add: Float32Array[] = []; let [far, twins] = [0, 0];
for (const r of old) {
  const b = box(r); if (b.e - b.w > 0.5 || b.n - b.s > 0.2) continue; const [x, y] = [(b.w + b.e) / 2, (b.s + b.n) / 2];
  // The sum has no closing edge, so it relies on the last point repeating the first. Clockwise
  // rings come out negative and are passed over.
  if (y < -60) continue; let area = 0; for (let i = 2; i < r.length; i += 2) area += r[i - 2]! * r[i + 1]! - r[i]! * r[i - 1]!; if (area <= 0) continue;
  // Half the height in nautical miles is 30 times the height in degrees, so a ring 0.02 degrees
  // tall needs 0.5 + 0.6 = 1.1 miles of clearance around its centre.
  if (isLandIn(mask, y, x) || clearanceNm(mask, y, x, y, x, 0.6 + 30 * (b.n - b.s)) < 0.5 + 30 * (b.n - b.s)) continue;
  far++; const c = Math.cos(y * Math.PI / 180); const reach = Math.ceil(1 / c); let twin = false;
  // Degrees of longitude shrink towards the poles, so more columns are searched there: at latitude
  // 60 reach is 2 and i runs from -3 to 3.
  for (let i = -reach - 1; i <= reach + 1 && !twin; i++) for (let j = -1; j <= 1 && !twin; j++) for (const o of cells.get(key(x + i / 20, y + j / 20)) ?? []) {
    const [ox, oy] = [(o.w + o.e) / 2, (o.s + o.n) / 2];
    if (Math.hypot((ox - x) * c, oy - y) < 0.055 && Math.abs(o.e - o.w - b.e + b.w) < 2.5 / U && Math.abs(o.n - o.s - b.n + b.s) < 2.5 / U) { twin = true; break; } }
  if (twin) twins++; else add.push(r);
}
console.log({ far, twins, added: add.length }, now.length);
/**
 * The last point repeats the first and is dropped; the others become whole units.
 */
const grid = (r: Float32Array) => Array.from(r.subarray(0, -2), (v) => Math.round(v * U));
const packed = deflateRawSync(packLand([...now, ...add].map(grid)), { level: 9 }); writeFileSync('/tmp/coastwork/w5.bin', packed); console.log(packed.length);
const m2 = buildLandMask(read('/tmp/coastwork/w5.bin')) as any;
for (const [n, lat, lng] of [['Alborán', 35.94, -3.03], ['Rockall', 57.596, -13.687], ['Formigas', 37.27, -24.78], ['Smalls', 51.72, -5.67], ['Rocas', -3.86, -33.82], ['Alacranes', 22.38, -89.68], ['Suwarrow', -13.25, -163.1], ['Willis', -16.29, 149.96], ['Palmyra', 5.88, -162.08]] as const) console.log(n, clearanceNm(m2, lat, lng, lat, lng, 5).toFixed(2), clearanceNm(mask, lat, lng, lat, lng, 5).toFixed(2));
