import { readFileSync as zzRead } from 'node:fs';
import { inflateRawSync as zzInflate } from 'node:zlib';
import { withDangers as zzWith } from '../common/land/dangers';
import { buildLandMask as zzBuild } from '../common/land/landMask';
import { adoptLand as zzAdopt } from '../common/land/landTest';
import { unpackLand as zzUnpack } from '../common/land/packedLand';
zzAdopt(zzWith(zzBuild(zzUnpack(zzInflate(zzRead(process.env.LAND ?? 'data/land.bin'))))));
const SHARD = Number(process.env.SHARD ?? 0), SHARDS = Number(process.env.SHARDS ?? 1);
import { writeFileSync } from 'node:fs';
import { DANGERS } from '../common/land/dangers';
import { OPENINGS } from '../common/land/openings';
import { isLand, landMask, nearestCoast } from '../common/land/landTest';
import { clearanceNm } from '../common/land/clearance';
import { areaFinder } from '../common/land/keepOut';
import { haversineNm } from '../common/sphere';
type P = { lat: number; lng: number };
const SKIP = new RegExp(process.env.SKIP ?? 'Chesapeake Bay Bridge 1 37.041|Chesapeake Bay Bridge 0 37.0555|Hampton Roads Bridge 1 36.98|Hampton Roads Bridge 0 37.00|Randzel|Platte|Roustel|Safety Valve 0|Calda Bank 1');
const MAX = Number(process.env.MAX ?? 0.35);
const touching = areaFinder<{ outline: readonly P[]; name: string }>([...DANGERS, ...OPENINGS]);
const parse = (l: string): P[] => l.split(', ').map((p) => { const [lat, lng] = p.split(' ').map(Number) as [number, number]; return { lat, lng }; });
const text = ({ lat, lng }: P) => `${lat.toFixed(4)} ${lng.toFixed(4)}`;
function inland(end: P, off: number): P { // the nearest shore, and some 50 m on where that is land, too
  const c = nearestCoast(end.lat, end.lng, off + 0.05, 5, 0.003)!; const shore = { lat: c.coastLat, lng: c.coastLng }; const d = haversineNm(end.lat, end.lng, shore.lat, shore.lng) || 1e-6;
  for (const more of [0.07, 0.05, 0.03, 0.02, 0.01]) { const k = 1 + more / d; const p = { lat: end.lat + k * (shore.lat - end.lat), lng: end.lng + k * (shore.lng - end.lng) }; if (isLand(p.lat, p.lng) && isLand((p.lat + shore.lat) / 2, (p.lng + shore.lng) / 2)) return p; }
  return shore; }
for (const [file, table] of [['common/land/dangers.ts', 'WALLS'], ['common/land/openings.ts', 'OPENINGS']] as const) {
  let src = zzRead(file, 'utf8'); const body = new RegExp(`const ${table} = \`([^\`]*)\``).exec(src)![1]!;
  const rows = body.trim().split('\n').map((row) => { const [a, name, line] = (table === 'WALLS' ? row.split(' | ') : [row.split(' | ')[1], row.split(' | ')[0], row.split(' | ')[2]]) as [string, string, string]; if (a === 'breakwater') return row; const pts = parse(line); let changed = row;
    [0, pts.length - 1].forEach((k, which) => { const end = pts[k]!; if (isLand(end.lat, end.lng)) return; const id = `${name} ${which} ${end.lat} ${end.lng}`;
      const others = touching([{ lat: end.lat - 1e-4, lng: end.lng }, { lat: end.lat + 1e-4, lng: end.lng }, { lat: end.lat, lng: end.lng - 1.5e-4 }, { lat: end.lat, lng: end.lng + 1.5e-4 }]);
      const off = clearanceNm(landMask(), end.lat, end.lng, end.lat, end.lng, 2);
      if (others.filter((o) => o.name !== name).length > 0 || others.filter((o) => o.name === name).length > 1) return;
      if (SKIP.test(id) || off > MAX) { console.log('LEFT', id, off.toFixed(3)); return; }
      const to = inland(end, off); const raw = line.split(', ')[k]!; 
      changed = off > 0.1 && table === 'WALLS' ? changed.replace(raw, which ? `${raw}, ${text(to)}` : `${text(to)}, ${raw}`) : changed.replace(raw, text(to));
      console.log('MOVED', id, off.toFixed(3), '→', text(to)); });
    return changed; });
  if (process.env.WRITE) writeFileSync(file, src.replace(body, `\n${rows.join('\n')}\n`));
}
