/*
 * Compares the old land file with a new one on a grid of points over the globe, and prints where
 * land disappeared or was added. Only differences well away from the shore count, so slightly
 * moved coastlines don't fill the list.
 */
import { readFileSync } from 'node:fs'; import { inflateRawSync } from 'node:zlib';
import { isLandIn, buildLandMask } from '/work/coast/common/land/landMask'; import { unpackLand } from '/work/coast/common/land/packedLand';
import { clearanceNm } from '/work/coast/common/land/clearance';
const [a, b] = ['/tmp/coastwork/old.bin', process.argv[2]!].map((f) => buildLandMask(unpackLand(inflateRawSync(readFileSync(f)))) as any);
const more: string[] = [], less: string[] = []; let n = 0;
// The longitude step grows towards the poles to keep the spacing even: 0.22 degrees at 60°, and at
// most 0.55.
for (let lat = -89.93; lat < 84; lat += 0.11) for (let lng = -179.93; lng < 180; lng += 0.11 / Math.max(0.2, Math.cos(lat * Math.PI / 180))) {
  n++; const [p, q] = [isLandIn(a, lat, lng), isLandIn(b, lat, lng)]; if (p === q) continue;
  // clearly inside the old or the new one's water
  const far = clearanceNm(p ? b : a, lat, lng, lat, lng, 2) >= 1.9; if (!far) continue;
  // Land only in the old file is lost, land only in the new one is added.
  (p ? less : more).push(`${lat.toFixed(2)},${lng.toFixed(2)}`);
}
const group = (l: string[]) => { const m = new Map<string, number>(); for (const x of l) { const [a, b] = x.split(',').map(Number); if (a! < -60) continue; const k = Math.floor(a!) + ' ' + Math.floor(b!); m.set(k, (m.get(k) ?? 0) + 1); } return [...m].sort((p, q) => q[1] - p[1]).map(([k, v]) => k + ':' + v).join(', ').slice(0, 6000); };
console.log('LOST', group(less)); console.log('NEW', group(more));
