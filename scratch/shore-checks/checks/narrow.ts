import { readFileSync as zzRead } from 'node:fs';
import { inflateRawSync as zzInflate } from 'node:zlib';
import { withDangers as zzWith } from '../common/land/dangers';
import { buildLandMask as zzBuild } from '../common/land/landMask';
import { adoptLand as zzAdopt } from '../common/land/landTest';
import { unpackLand as zzUnpack } from '../common/land/packedLand';
zzAdopt(zzWith(zzBuild(zzUnpack(zzInflate(zzRead(process.env.LAND ?? 'data/land.bin'))))));
const SHARD = Number(process.env.SHARD ?? 0), SHARDS = Number(process.env.SHARDS ?? 1);
import { isLand } from '../common/land/landTest';
import { haversineNm, placeOnLeg } from '../common/sphere';
// narrow.ts result.json reach names... : a line across the narrowest water of a way near the middle of its ends
const [file, reach, ...names] = process.argv.slice(2).filter((a) => !a.endsWith('.ts')) as [string, string, ...string[]];
const rows = zzRead(file, 'utf8').trim().split('\n').map((l) => JSON.parse(l.split('\t')[1]!));
for (const name of names) { const [nm0, num] = name.split('#'); const r = rows.find((q) => q.name === nm0 && (num ? q.n === +num : true)); const pts = r.pts.split(', ').map((p: string) => { const [lat, lng] = p.split(' ').map(Number) as [number, number]; return { lat, lng }; });
  const mid = { lat: (r.a[0] + r.b[0]) / 2, lng: (r.a[1] + r.b[1]) / 2 }; let best: any;
  pts.slice(1).forEach((to: any, i: number) => { const from = pts[i]; const n = Math.max(2, Math.ceil(haversineNm(from.lat, from.lng, to.lat, to.lng) / 0.01)); const c = Math.cos(from.lat * Math.PI / 180);
    for (let k = 0; k <= n; k++) { const p = placeOnLeg(from, to, k / n); if (isLand(p.lat, p.lng)) continue; const off = haversineNm(p.lat, p.lng, mid.lat, mid.lng); if (off > +reach) continue;
      for (let deg = 0; deg < 180; deg += 10) { const uy = Math.cos(deg * Math.PI / 180) / 60, ux = Math.sin(deg * Math.PI / 180) / 60 / c; const ray = (s: number) => { for (let d = 0.005; d < 0.5; d += 0.005) if (isLand(p.lat + s * d * uy, p.lng + s * d * ux)) { let more = 0.005; while (more < 0.06 && isLand(p.lat + s * (d + more) * uy, p.lng + s * (d + more) * ux)) more += 0.005; return [d, d + more - 0.005]; } return [9, 9]; };
        const [a, A] = ray(1) as [number, number], [b, B] = ray(-1) as [number, number]; const w = a + b + off * 0.3; if (a < 9 && b < 9 && (!best || w < best.w)) best = { w, width: a + b, line: `${(p.lat + A * uy).toFixed(4)} ${(p.lng + A * ux).toFixed(4)}, ${(p.lat - B * uy).toFixed(4)} ${(p.lng - B * ux).toFixed(4)}`, off }; } } });
  console.log(`${nm0} | ${best ? best.line : 'NONE'} | width ${best?.width.toFixed(3)} off ${best?.off.toFixed(2)}`); }
