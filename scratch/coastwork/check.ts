// node tools/run.mjs check.ts new.bin [s,w,n,e]
import { readFileSync } from 'node:fs';
import { inflateRawSync } from 'node:zlib';
import { clearanceNm } from '/work/coast/common/land/clearance';
import { isLandIn, buildLandMask } from '/work/coast/common/land/landMask';
import { withDangers } from '/work/coast/common/land/dangers';
import { adoptLand, landMask, landAndDangers } from '/work/coast/common/land/landTest';
import { unpackLand } from '/work/coast/common/land/packedLand';
import { nearestWater } from '/work/coast/common/land/nearestWater';
import { waterMesh } from '/work/coast/common/land/waterMesh';
const get = (name: string): Float64Array[] => {
  // The bytes are copied to a buffer of their own, because a Buffer can start at any offset of a
  // shared one, and a typed array needs an aligned start.
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  // Each ring is a view into the one large array, so changing a ring would change that array too.
  let at = 0; return Array.from(lengths, (n) => { at += n; return all.subarray(at - n, at); });
};
/**
 * Regions are separated by spaces, each as south, west, north, east. The default is nearly the
 * whole world.
 */
const regions = (process.argv[3] ?? '-60,-179.8,72,179.8').split(' ').map((r) => r.split(',').map(Number) as [number, number, number, number]);
/**
 * With a region given, points within 0.3 degrees of its edge are left out, so land cut off there
 * doesn't count as an error.
 */
const M = process.argv[3] ? 0.3 : 0;
const isIn = (lat: number, lng: number) => regions.some((region) => lat > region[0] + M && lng > region[1] + M && lat < region[2] - M && lng < region[3] - M);
const t0 = Date.now();
const harbours = (JSON.parse(readFileSync('data/harbours.json', 'utf8')) as { name: string; lat: number; lng: number }[]).filter((h) => h.lat && isIn(h.lat, h.lng));
/**
 * For each harbour the distance to the nearest water, in the order of the files: first the old
 * one, then the new one. Null means that no water was found.
 */
const near = new Map<string, (number | null)[]>();
/**
 * Flat approximation: a degree of latitude is 60 miles, one of longitude shrinks with the cosine,
 * to 30 miles at 60° north.
 */
const nmOf = (a: any, b: any) => 60 * Math.hypot(a.lat - b.lat, (a.lng - b.lng) * Math.cos((a.lat * Math.PI) / 180));
const dry = get('dry');
for (const file of ['/tmp/coastwork/old.bin', process.argv[2]!]) {
  const mask = withDangers(buildLandMask(unpackLand(inflateRawSync(readFileSync(file)))));
  const mesh = waterMesh(mask);
  for (const h of harbours) { const key = `${h.name} ${h.lat} ${h.lng}`; const w = nearestWater(mesh, h); near.set(key, [...(near.get(key) ?? []), w && nmOf(h, w)]); }
  // The old file is sampled only on request with BOTH, but its harbour distances are needed in any
  // case for the comparison.
  if (file !== '/tmp/coastwork/old.bin' || process.env.BOTH) {
    let [tried, off, i0] = [0, 0, 0]; const cells = new Map<string, number>(); const cellsT = new Map<string, number>();
    for (const ring of dry) {
      if (ring.length > 2000000) continue;
      // outer rings run clockwise in the file
      let a = 0; for (let i = 2; i < ring.length; i += 2) a += (ring[i - 2]! - ring[0]!) * (ring[i + 1]! - ring[1]!) - (ring[i]! - ring[0]!) * (ring[i - 1]! - ring[1]!);
      // A positive area means counterclockwise, so this ring is a hole and not an outer shore.
      if (a > 0) continue;
      for (let i = 2; i < ring.length; i += 2) {
        // The counter runs on across rings, so every sixth point is taken overall, and short rings
        // also get their share.
        if (++i0 % 6) continue;
        const [lng, lat] = [ring[i]!, ring[i + 1]!];
        if (!isIn(lat, lng)) continue;
        tried++;
        // A shore point is off when the mask has water there and no land within 0.1 miles. It is
        // counted in a cell of half a degree: latitude 54.7 goes to 54.5, and -0.3 to -0.5.
        if (!isLandIn(mask, lat, lng) && clearanceNm(mask, lat, lng, lat, lng, 0.11) > 0.1) { off++; const k = `${(Math.floor(lat * 2) / 2).toFixed(1)} ${(Math.floor(lng * 2) / 2).toFixed(1)}`; cells.set(k, (cells.get(k) ?? 0) + 1); if (process.env.PLACES && Math.random() < 0.02) console.log(lat.toFixed(3), lng.toFixed(3)); }
      }
    }
    console.log(file, `${((100 * off) / tried).toFixed(2)} % of ${tried} off`, [...cells].sort((a, b) => b[1] - a[1]).slice(0, 25).map(([k, n]) => `${k}:${n}`).join(', '));
  }
}
/**
 * A harbour is worse when it lost its water or is over a mile farther from it. Those without water
 * in the old file are left out, since there is nothing to compare.
 */
const bad = [...near].map(([k, [a, b]]) => ({ k, a: a!, b: b! })).filter(({ a, b }) => a !== null && (b === null || b > a + 1));
console.log(`${harbours.length} harbours, ${bad.filter(({ b }) => b === null).length} lost, ${bad.length} worse; none before ${[...near].filter(([, [a]]) => a === null).length}, now ${[...near].filter(([, [, b]]) => b === null).length}`);
// The largest increase comes first. Lost water counts as 99 miles, so a harbour that had it at 2
// miles sorts as 97.
for (const { k, a, b } of bad.sort((p, q) => (q.b ?? 99) - q.a - (p.b ?? 99) + p.a)) console.log(`  ${a.toFixed(1)} → ${b?.toFixed(1) ?? 'NONE'} ${k}`);
console.log((Date.now() - t0) / 1000, 's');
