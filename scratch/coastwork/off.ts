/*
 * Tells what share of the dry shores' points lies off the land in the file given as argument.
 * Sampled points are sorted into coast, if a point of the coast source is near, or river, and
 * count as off if they are neither on land nor within 0.1 nautical miles of it. For both kinds it
 * prints the totals, the percentage and the one-degree cells with the most misses.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { inflateRawSync } from 'node:zlib';
import { clearanceNm } from '/work/coast/common/land/clearance';
import { isLandIn, buildLandMask } from '/work/coast/common/land/landMask';
import { unpackLand } from '/work/coast/common/land/packedLand';
const get = (name: string): Float64Array[] => {
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  let at = 0; return Array.from(lengths, (n) => { at += n; return all.subarray(at - n, at); });
};
/**
 * Longitudes stay within 90000 steps of 1/500 degree, so a factor of 1e6 keeps rows apart:
 * latitude 10.002 and longitude 20.004 give 5001010002.
 */
const near = new Set<number>(); const key = (x: number, y: number) => Math.round(y * 500) * 1e6 + Math.round(x * 500);
// Marking the eight neighbours too lets a point match although rounding put it in the next cell.
for (const r of get('coast')) for (let i = 0; i < r.length; i += 2) { const x = Math.round(r[i]! * 500), y = Math.round(r[i + 1]! * 500); for (const dx of [-1, 0, 1]) for (const dy of [-1, 0, 1]) near.add((y + dy) * 1e6 + x + dx); }
const mask = buildLandMask(unpackLand(inflateRawSync(readFileSync(process.argv[2]!)))) as any;
let i0 = 0; const t = { coast: [0, 0], river: [0, 0] }; const cells = { coast: new Map<string, number>(), river: new Map<string, number>() };
for (const ring of get('dry')) {
  let a = 0; for (let i = 2; i < ring.length; i += 2) a += (ring[i - 2]! - ring[0]!) * (ring[i + 1]! - ring[1]!) - (ring[i]! - ring[0]!) * (ring[i - 1]! - ring[1]!);
  if (a > 0) continue;
  for (let i = 2; i < ring.length; i += 2) {
    // The counter runs on across rings, so short rings are sampled at the same rate of one point
    // in six as long ones.
    if (++i0 % 6) continue; const [lng, lat] = [ring[i]!, ring[i + 1]!]; if (lat < -60 || lat > 72 || Math.abs(lng) > 179.8) continue;
    const kind = near.has(key(lng, lat)) ? 'coast' : 'river'; t[kind][0]!++;
    if (!isLandIn(mask, lat, lng) && clearanceNm(mask, lat, lng, lat, lng, 0.11) > 0.1) { t[kind][1]!++; const k = `${Math.floor(lat)} ${Math.floor(lng)}`; cells[kind].set(k, (cells[kind].get(k) ?? 0) + 1); }
  }
}
for (const kind of ['coast', 'river'] as const) console.log(kind, t[kind], (100 * t[kind][1]! / t[kind][0]!).toFixed(2), '%', [...cells[kind]].sort((a, b) => b[1] - a[1]).slice(0, 70).map(([k, n]) => `${k}:${n}`).join(', '));
