import { readFileSync as zzRead } from 'node:fs';
import { inflateRawSync as zzInflate } from 'node:zlib';
import { withDangers as zzWith } from '../common/land/dangers';
import { buildLandMask as zzBuild } from '../common/land/landMask';
import { adoptLand as zzAdopt } from '../common/land/landTest';
import { unpackLand as zzUnpack } from '../common/land/packedLand';
zzAdopt(zzWith(zzBuild(zzUnpack(zzInflate(zzRead(process.env.LAND ?? 'data/land.bin'))))));
const SHARD = Number(process.env.SHARD ?? 0), SHARDS = Number(process.env.SHARDS ?? 1);
import { waysRoundLand } from '../common/land/waysRoundLand';
import { dangersOn } from '../common/land/dangers';
import { openingsOn } from '../common/land/openings';
for (const a of process.argv.slice(2).filter((x) => x.includes(','))) { const [la, lo, lb, lp] = a.split(',').map(Number) as [number, number, number, number]; const [w] = waysRoundLand({ lat: la, lng: lo }, { lat: lb, lng: lp }, { isDrawn: true }); console.log(a, w?.distanceNm.toFixed(1), w?.inlandNm.map((x) => x.toFixed(2)).join('/'), w && [...dangersOn(w.points), ...openingsOn(w.points)].map((d) => d.name).join('; '), w?.points.map((p) => p.lat.toFixed(4) + ' ' + p.lng.toFixed(4)).join(', ')); }
