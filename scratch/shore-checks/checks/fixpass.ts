import { readFileSync as zzRead } from 'node:fs';
import { inflateRawSync as zzInflate } from 'node:zlib';
import { withDangers as zzWith } from '../common/land/dangers';
import { buildLandMask as zzBuild } from '../common/land/landMask';
import { adoptLand as zzAdopt } from '../common/land/landTest';
import { unpackLand as zzUnpack } from '../common/land/packedLand';
zzAdopt(zzWith(zzBuild(zzUnpack(zzInflate(zzRead(process.env.LAND ?? 'data/land.bin'))))));
const SHARD = Number(process.env.SHARD ?? 0), SHARDS = Number(process.env.SHARDS ?? 1);
import { writeFileSync } from 'node:fs';
import { clearanceNm } from '../common/land/clearance';
import { closedStretches } from '../common/land/closedStretches';
import { dangersOn } from '../common/land/dangers';
import { isLand, landAndDangers } from '../common/land/landTest';
import { isLandIn } from '../common/land/landMask';
import { waysRoundLand } from '../common/land/waysRoundLand';
type P = { lat: number; lng: number; name?: string };
const F = 'data/passages.txt'; const lines = zzRead(F, 'utf8').split('\n'); let section = ''; const places = new Map<string, P>();
const stop = (t: string): P => { const known = places.get(t); if (known) return known; const [lat, lng] = t.split(',').map(Number) as [number, number]; return { lat, lng }; };
const closed = (a: P, b: P) => closedStretches(a, b);
const off = (p: P) => isLandIn(landAndDangers(), p.lat, p.lng) ? 0 : clearanceNm(landAndDangers(), p.lat, p.lng, p.lat, p.lng, 1);
const t4 = (x: number) => String(Math.round(x * 1e4) / 1e4);
const out = lines.map((line) => {
  if (line.startsWith('# ')) { section = line.slice(2); return line; }
  if (!line || line.startsWith(';')) return line;
  if (section === 'Harbours' || section === 'Sea marks') { for (const e of line.split('; ')) { const m = /^(.+) (-?[\d.]+) (-?[\d.]+)$/.exec(e)!; const p = { name: m[1]!, lat: +m[2]!, lng: +m[3]! }; places.set(p.name, p); if (section === 'Sea marks' && off(p) < 0.1) console.log('MARK', p.name, p.lat, p.lng, off(p).toFixed(2)); } return line; }
  if (section !== 'Approaches') return line;
  const [name, ways] = line.split('; ') as [string, string]; const h = places.get(name)!;
  const fixed = ways.split(' | ').map((way) => { if (way === '-') return way;
    const texts = way.split(' '); const stops = texts.map(stop); const all = [h, ...stops];
    const bad = stops.flatMap((to, i) => closed(all[i]!, to).map((c) => `leg ${i + 1} ${c.danger?.name ?? 'land'} ${(c.to - c.from).toFixed(2)}`));
    if (bad.length === 0 && !(process.env.FORCE ?? "").split(",").includes(name)) return way;
    const last = stops.at(-1)!; let best = ''; 
    try { const [w] = waysRoundLand({ lat: h.lat, lng: h.lng }, { lat: last.lat, lng: last.lng }, { isDrawn: true });
      if (w) { const pts = w.points.slice(1, w.inlandNm[1] > 0 ? -1 : undefined).map((p) => ({ lat: +t4(p.lat), lng: +t4(p.lng) })); const line2 = [h, ...pts]; const still = pts.flatMap((to, i) => closed(line2[i]!, to)); const keep = texts.at(-1)!; best = pts.map((p, i) => (i === pts.length - 1 && w.inlandNm[1] === 0 && places.has(keep) ? keep : `${t4(p.lat)},${t4(p.lng)}`)).join(' '); if (still.length) { console.log('STILL', name, JSON.stringify(still)); } } } catch (e) { console.log('ERR', name, e); }
    console.log('APPROACH', name, bad.join('; '), '\n   ', way, '\n  →', best); return best || way; });
  return `${name}; ${fixed.join(' | ')}`;
});
if (process.env.WRITE) writeFileSync(F, out.join('\n'));
