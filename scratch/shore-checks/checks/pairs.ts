import { readFileSync as zzRead } from 'node:fs';
import { inflateRawSync as zzInflate } from 'node:zlib';
import { withDangers as zzWith } from '../common/land/dangers';
import { buildLandMask as zzBuild } from '../common/land/landMask';
import { adoptLand as zzAdopt } from '../common/land/landTest';
import { unpackLand as zzUnpack } from '../common/land/packedLand';
zzAdopt(zzWith(zzBuild(zzUnpack(zzInflate(zzRead(process.env.LAND ?? 'data/land.bin'))))));
const SHARD = Number(process.env.SHARD ?? 0), SHARDS = Number(process.env.SHARDS ?? 1);
import { waysRoundLand } from '../common/land/waysRoundLand';
// 800 random pairs of harbours, 8 to 150 miles apart
const harbours = JSON.parse(zzRead('/tmp/shore/base/data/harbours.json', 'utf8')) as { name: string; lat: number; lng: number }[];
let state = Number(process.env.SEED ?? 95);
const random = () => (state = (state * 48271) % 2147483647) / 2147483647;
const nmOf = (a: any, b: any) => 60 * Math.hypot(a.lat - b.lat, (a.lng - b.lng) * Math.cos((a.lat * Math.PI) / 180));
for (let n = 0; n < Number(process.env.PAIRS ?? 800); ) {
  const a = harbours[Math.floor(random() * harbours.length)]!, b = harbours[Math.floor(random() * harbours.length)]!;
  const apart = nmOf(a, b);
  if (apart < 8 || apart > 150) continue;
  n++;
  if (n % SHARDS !== SHARD) continue;
  let r: any = { n, from: a.name, to: b.name, apart: Math.round(apart) };
  const t = performance.now();
  try {
    const [way] = waysRoundLand({ lat: a.lat, lng: a.lng }, { lat: b.lat, lng: b.lng }, { isDrawn: true, maxPlacesVisited: 150_000 });
    r = { ...r, nm: way ? Math.round(way.distanceNm * 10) / 10 : null, inland: way?.inlandNm.map((x) => Math.round(x * 100) / 100), points: way?.points.map((p) => [+p.lat.toFixed(4), +p.lng.toFixed(4)]) };
  } catch (e) { r.gaveUp = String(e); }
  r.ms = Math.round(performance.now() - t);
  console.log(String(n).padStart(4, '0') + '\t' + JSON.stringify(r));
}
