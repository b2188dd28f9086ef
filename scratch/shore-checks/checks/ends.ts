import { readFileSync as zzRead } from 'node:fs';
import { inflateRawSync as zzInflate } from 'node:zlib';
import { withDangers as zzWith } from '../common/land/dangers';
import { buildLandMask as zzBuild } from '../common/land/landMask';
import { adoptLand as zzAdopt } from '../common/land/landTest';
import { unpackLand as zzUnpack } from '../common/land/packedLand';
zzAdopt(zzWith(zzBuild(zzUnpack(zzInflate(zzRead(process.env.LAND ?? 'data/land.bin'))))));
const SHARD = Number(process.env.SHARD ?? 0), SHARDS = Number(process.env.SHARDS ?? 1);
import { DANGERS } from '../common/land/dangers';
import * as O from '../common/land/openings';
import { isLand, landMask } from '../common/land/landTest';
import { clearanceNm } from '../common/land/clearance';
import { landStretches, meetsShore } from '../common/land/shoresNear';
import { legTouches, keepOut } from '../common/land/keepOut';
type P = { lat: number; lng: number };
const mid = (a: P, b: P) => ({ lat: (a.lat + b.lat) / 2, lng: (a.lng + b.lng) / 2 });
const txt = zzRead('common/land/openings.ts', 'utf8').match(/const OPENINGS = `([^`]*)`/)![1]!.trim().split('\n');
const openings = txt.map((row) => { const [name, how, line] = row.split(' | ') as [string, string, string]; return { name, kind: how, outline: line.split(', ').map((p) => { const [lat, lng] = p.split(' ').map(Number) as [number, number]; return { lat, lng }; }) }; });
const ends: { row: string; kind: string; end: P; self: unknown; which: number }[] = [];
const walls = zzRead('common/land/dangers.ts', 'utf8').match(/const WALLS = `([^`]*)`/)![1]!.trim().split('\n').map((row) => { const [kind, name, line] = row.split(' | ') as [string, string, string]; return { name, kind, outline: line.split(', ').map((p) => { const [lat, lng] = p.split(' ').map(Number) as [number, number]; return { lat, lng }; }) }; });
const first = DANGERS.findIndex((d) => d.name === 'Langstone bridge');
walls.forEach((w, i) => { const self = DANGERS[first + i]; if (self?.name !== w.name) throw new Error(w.name); [0, w.outline.length - 1].forEach((k, which) => ends.push({ row: w.name, kind: w.kind, end: w.outline[k]!, self, which })); });
openings.forEach((o) => [0, o.outline.length - 1].forEach((k, which) => ends.push({ row: o.name, kind: 'opening ' + o.kind, end: o.outline[k]!, self: o, which })));
const all = [...DANGERS.slice(0, Number(process.env.HOLDERS ?? 1e9)), ...openings].map((d) => ({ d, area: keepOut(d.outline) }));
for (const { row, kind, end, self, which } of ends) {
  const off = isLand(end.lat, end.lng) ? 0 : clearanceNm(landMask(), end.lat, end.lng, end.lat, end.lng, 2);
  // held by another danger: within 10 m
  const e = 12 / 1852 / 60, x = e / Math.cos(end.lat * Math.PI / 180);
  const held = off < 0.003 ? 'land' : all.find(({ d, area }) => d !== self && (legTouches(area, { lat: end.lat - e, lng: end.lng }, { lat: end.lat + e, lng: end.lng }) || legTouches(area, { lat: end.lat, lng: end.lng - x }, { lat: end.lat, lng: end.lng + x })))?.d.name;
  console.log([held ? 'held' : 'FREE', row, which, kind, end.lat + ' ' + end.lng, off.toFixed(3), held ?? ''].join('\t'));
}
// areas: do they reach the land?
DANGERS.slice(0, first).forEach((d) => { const n = d.outline.length; const touches = d.outline.some((p, i) => isLand(p.lat, p.lng) || meetsShore(landMask(), p.lat, p.lng, d.outline[(i + 1) % n]!.lat, d.outline[(i + 1) % n]!.lng));
  const near = touches ? 0 : Math.min(...d.outline.map((p, i) => clearanceNm(landMask(), p.lat, p.lng, d.outline[(i + 1) % n]!.lat, d.outline[(i + 1) % n]!.lng, 1)));
  console.log(['area', d.name, d.kind, touches ? 'touches' : 'off ' + near.toFixed(3)].join('\t')); });
