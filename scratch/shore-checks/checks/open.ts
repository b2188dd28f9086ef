import { readFileSync as zzRead } from 'node:fs';
import { inflateRawSync as zzInflate } from 'node:zlib';
import { withDangers as zzWith } from '../common/land/dangers';
import { buildLandMask as zzBuild } from '../common/land/landMask';
import { adoptLand as zzAdopt } from '../common/land/landTest';
import { unpackLand as zzUnpack } from '../common/land/packedLand';
zzAdopt(zzWith(zzBuild(zzUnpack(zzInflate(zzRead(process.env.LAND ?? 'data/land.bin'))))));
const SHARD = Number(process.env.SHARD ?? 0), SHARDS = Number(process.env.SHARDS ?? 1);
import { waysRoundLand } from '../common/land/waysRoundLand';
import { openingsOn } from '../common/land/openings';
const list = JSON.parse(zzRead('/tmp/shore/open.json', 'utf8')) as any[];
list.forEach((r, n) => { if (n % SHARDS !== SHARD) return; const p = ([lat, lng]: [number, number]) => ({ lat, lng }); let nm: any = null, names: string[] = [], pts = '', inland: any;
  try { const [w] = waysRoundLand(p(r.a), p(r.b), { isDrawn: true, maxPlacesVisited: 40_000 }); nm = w ? +w.distanceNm.toFixed(1) : null; inland = w?.inlandNm.map((x) => +x.toFixed(2)); names = openingsOn(w?.points ?? []).map((o) => o.name); pts = w?.points.map((q) => q.lat.toFixed(4) + ' ' + q.lng.toFixed(4)).join(', ') ?? ''; } catch { nm = 'budget'; }
  console.log(String(n).padStart(4, '0') + '\t' + JSON.stringify({ ...r, n, nm, names, inland, pts })); });
