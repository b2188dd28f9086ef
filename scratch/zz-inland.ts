import { readFileSync, writeFileSync } from 'node:fs';
import { inflateRawSync } from 'node:zlib';
import { withDangers } from '../common/land/dangers';
import { buildLandMask } from '../common/land/landMask';
import { adoptLand } from '../common/land/landTest';
import { unpackLand } from '../common/land/packedLand';
import { nearestWater } from '../common/land/nearestWater';
import { waterMesh } from '../common/land/waterMesh';
import { haversineNm } from '../common/sphere';
import { withDangers as w } from '../common/land/dangers';
const seen = new Map<string, [string, number, number]>();
for (const line of readFileSync('/tmp/sea/places.txt', 'utf8').trim().split('\n')) for (const s of line.split('|')) { const m = /^(.*) (-?[\d.]+) (-?[\d.]+)$/.exec(s)!; seen.set(m[1]!, [m[1]!, +m[2]!, +m[3]!]); }
const res: any[][] = [];
for (const file of ['/tmp/sea/old.bin', '/work/out/land.bin']) {
  const mask = w(buildLandMask(unpackLand(inflateRawSync(readFileSync(file))))); adoptLand(mask);
  const mesh = waterMesh(mask);
  res.push([...seen.values()].map(([, lat, lng]) => { const a = nearestWater(mesh, { lat, lng }); return a ? [haversineNm(lat, lng, a.lat, a.lng), a.lat, a.lng] : null; }));
}
[...seen.values()].forEach(([n, la, lo], i) => { const [o, q] = [res[0]![i], res[1]![i]]; const d = (q?.[0] ?? 99) - (o?.[0] ?? 99); if (Math.abs(d) > 0.35 || (q?.[0] ?? 99) > 1) console.log(n, la, lo, o?.[0].toFixed(2), '→', q?.[0].toFixed(2), q && [q[1].toFixed(4), q[2].toFixed(4)].join(' '), d > 0.35 ? 'WORSE' : d < -0.35 ? 'better' : 'same'); });
