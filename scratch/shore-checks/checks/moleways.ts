import { readFileSync as zzRead } from 'node:fs';
import { inflateRawSync as zzInflate } from 'node:zlib';
import { withDangers as zzWith } from '../common/land/dangers';
import { buildLandMask as zzBuild } from '../common/land/landMask';
import { adoptLand as zzAdopt } from '../common/land/landTest';
import { unpackLand as zzUnpack } from '../common/land/packedLand';
zzAdopt(zzWith(zzBuild(zzUnpack(zzInflate(zzRead(process.env.LAND ?? 'data/land.bin'))))));
const SHARD = Number(process.env.SHARD ?? 0), SHARDS = Number(process.env.SHARDS ?? 1);
import { closedStretches } from '../common/land/closedStretches';
import { waysRoundLand } from '../common/land/waysRoundLand';
import { haversineNm, placeOnLeg } from '../common/sphere';
type P = { lat: number; lng: number };
const moles = zzRead('/work/shore/data/moles.txt', 'utf8').trim().split('\n').map((l) => l.split(', ').map((p) => { const [lat, lng] = p.split(' ').map(Number) as [number, number]; return { lat, lng }; }));
const harbours = (JSON.parse(zzRead('/tmp/shore/base/data/harbours.json', 'utf8')) as (P & { name: string })[]).filter((h) => moles.some((m) => Math.abs(m[0]!.lat - h.lat) < 0.05 && haversineNm(m[0]!.lat, m[0]!.lng, h.lat, h.lng) < 1.5));
let state = Number(process.env.SEED ?? 98); const random = () => (state = (state * 48271) % 2147483647) / 2147483647;
const side = (a: P, b: P, p: P) => (b.lng - a.lng) * (p.lat - a.lat) - (b.lat - a.lat) * (p.lng - a.lng);
const cross = (a: P, b: P, p: P, q: P) => side(a, b, p) * side(a, b, q) < 0 && side(p, q, a) * side(p, q, b) < 0;
const cut = (line: P[], inland: number): P[] => { const [h, n] = line; if (!h || !n || !inland) return line; const part = (inland + 0.1) / haversineNm(h.lat, h.lng, n.lat, n.lng); return part < 1 ? [placeOnLeg(h, n, part), ...line.slice(1)] : line.slice(1); };
if (SHARD === 0) console.log('0000\t' + JSON.stringify({ harbours: harbours.length }));
for (let n = 0; n < Number(process.env.PAIRS ?? 400); ) {
  const a = harbours[Math.floor(random() * harbours.length)]!, b = harbours[Math.floor(random() * harbours.length)]!;
  const apart = haversineNm(a.lat, a.lng, b.lat, b.lng); if (apart < 5 || apart > 150) continue; n++;
  if (n % SHARDS !== SHARD) continue;
  const r: any = { n, from: a.name, to: b.name }; const t = performance.now();
  try { const [way] = waysRoundLand({ lat: a.lat, lng: a.lng }, { lat: b.lat, lng: b.lng }, { isDrawn: true, maxPlacesVisited: 150_000 });
    r.nm = way ? Math.round(way.distanceNm * 10) / 10 : null; r.inland = way?.inlandNm.map((x) => +x.toFixed(2));
    if (way) { const closed = way.points.slice(1).flatMap((q, i) => closedStretches(way.points[i]!, q).map((c) => `${i}/${way.points.length - 2} ${c.danger ? c.danger.kind + ' ' + c.danger.name : 'land'} ${c.from.toFixed(3)}-${c.to.toFixed(3)}`)); if (closed.length) { r.closed = closed; r.way = way.points.map((p) => p.lat.toFixed(4) + ' ' + p.lng.toFixed(4)).join(', '); } const pts = cut(cut([...way.points], way.inlandNm[0]).reverse(), way.inlandNm[1]).reverse();
      const hits = pts.slice(1).flatMap((to, i) => moles.flatMap((m) => Math.abs(m[0]!.lat - to.lat) > 3 ? [] : m.slice(1).flatMap((q, k) => cross(pts[i]!, to, m[k]!, q) ? [`${q.lat} ${q.lng}`] : [])));
      if (hits.length) { r.crosses = hits; r.points = way.points.map((p) => p.lat.toFixed(4) + ' ' + p.lng.toFixed(4)).join(', '); } }
  } catch (e) { r.gaveUp = String(e); }
  r.ms = Math.round(performance.now() - t); console.log(String(n).padStart(4, '0') + '\t' + JSON.stringify(r));
}
