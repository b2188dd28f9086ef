import { readFileSync as zzRead } from 'node:fs';
import { inflateRawSync as zzInflate } from 'node:zlib';
import { withDangers as zzWith } from '../common/land/dangers';
import { buildLandMask as zzBuild } from '../common/land/landMask';
import { adoptLand as zzAdopt } from '../common/land/landTest';
import { unpackLand as zzUnpack } from '../common/land/packedLand';
zzAdopt(zzWith(zzBuild(zzUnpack(zzInflate(zzRead(process.env.LAND ?? 'data/land.bin'))))));
const SHARD = Number(process.env.SHARD ?? 0), SHARDS = Number(process.env.SHARDS ?? 1);
import { openSync as zzOpen, readSync as zzReadSync } from 'node:fs';
function osmReader(name: string) {
  const head = JSON.parse(zzRead(`/tmp/shore/osm-${name}.json`, 'utf8')) as Record<string, [number, number]>;
  const fd = zzOpen(`/tmp/shore/osm-${name}.bin`, 'r'); const cache = new Map<number, Float32Array>();
  return (lat: number, lng: number): Float32Array => { const k = (Math.floor(lat) + 90) * 360 + Math.floor(lng) + 180; let t = cache.get(k); if (!t) { const h = head[k]; if (!h) t = new Float32Array(); else { const b = Buffer.alloc(h[1] * 4); zzReadSync(fd, b, 0, b.length, h[0]); t = new Float32Array(b.buffer, b.byteOffset, h[1]); } cache.set(k, t); } return t; };
}
import { writeFileSync } from 'node:fs';
import { DANGERS } from '../common/land/dangers';
import { landMask } from '../common/land/landTest';
import { unpackLand as un2 } from '../common/land/packedLand';
// draw.ts out.svg "title|south west north east|lat lng, lat lng (a way, optional)" ...
const OLD = zzUnpack(zzInflate(zzRead('/tmp/shore/base/data/land.bin')));
const NEW = zzUnpack(zzInflate(zzRead(process.env.LAND ?? 'data/land.bin')));
const osm = osmReader('earth-lands-10m');
const moles = JSON.parse(zzRead('/work/shared/reference/moles.json', 'utf8')) as [number, number][][];
const [out, ...boxes] = process.argv.slice(2).filter((a) => !a.endsWith('.ts')) as [string, ...string[]];
const S = Number(process.env.SIZE ?? 620); let x0 = 0, y0 = 0, body = ''; const cols = Math.min(3, boxes.length);
boxes.forEach((b, n) => {
  const [title, bb, way] = b.split('|') as [string, string, string?]; const [s, w, nn, e] = bb.split(' ').map(Number) as [number, number, number, number];
  const c = Math.cos(((s + nn) / 2) * Math.PI / 180); const k = S / Math.max((e - w) * c, nn - s);
  const X = (lng: number) => ((lng - w) * c * k).toFixed(1), Y = (lat: number) => ((nn - lat) * k).toFixed(1);
  const rings = (R: Float32Array[]) => { let d = ''; for (const r of R) { let any = false; let a = 90, bq = -90, l = 999, m = -999; for (let i = 0; i < r.length; i += 2) { const x = r[i]!, y = r[i + 1]!; a = Math.min(a, y); bq = Math.max(bq, y); l = Math.min(l, x); m = Math.max(m, x); } any = a < nn && bq > s && l < e && m > w; if (!any) continue; let last = ''; let first = true; for (let i = 0; i < r.length; i += 2) { const x = Math.max(w - .5, Math.min(e + .5, r[i]!)), y = Math.max(s - .5, Math.min(nn + .5, r[i + 1]!)); const p = X(x) + ' ' + Y(y); if (p !== last) d += (first ? 'M' : 'L') + p; last = p; first = false; } d += 'Z'; } return d; };
  let o = ''; const done = new Set<string>(); for (let la = Math.floor(s); la <= Math.floor(nn); la++) for (let lo = Math.floor(w); lo <= Math.floor(e); lo++) { const t = osm(la, lo); for (let i = 0; i < t.length; i += 4) { if (Math.max(t[i + 1]!, t[i + 3]!) < s || Math.min(t[i + 1]!, t[i + 3]!) > nn || Math.max(t[i]!, t[i + 2]!) < w || Math.min(t[i]!, t[i + 2]!) > e) continue; o += `M${X(t[i]!)} ${Y(t[i + 1]!)}L${X(t[i + 2]!)} ${Y(t[i + 3]!)}`; } }
  const poly = (pts: readonly { lat: number; lng: number }[]) => 'M' + pts.map((p) => X(p.lng) + ' ' + Y(p.lat)).join('L');
  const near = DANGERS.filter((d) => d.outline.some((p) => p.lat > s - .3 && p.lat < nn + .3 && p.lng > w - .5 && p.lng < e + .5));
  const m = moles.filter((l) => l.some(([la, lo]) => la > s && la < nn && lo > w && lo < e));
  const px = (n % cols) * (S + 8), py = Math.floor(n / cols) * (S + 24);
  const step = [0.001, 0.002, 0.005, 0.01, 0.02, 0.05, 0.1, 0.2, 0.5, 1].find((q) => (nn - s) / q <= 8)!; let grid = '';
  for (let la = Math.ceil(s / step) * step; la < nn; la += step) grid += `<path d="M0 ${Y(la)}H${S}" stroke="#0004" stroke-width=".5"/><text x="1" y="${Y(la)}" font-size="9">${la.toFixed(3)}</text>`;
  for (let lo = Math.ceil(w / step) * step; lo < e; lo += step) grid += `<path d="M${X(lo)} 0V${S}" stroke="#0004" stroke-width=".5"/><text x="${X(lo)}" y="${S - 2}" font-size="9">${lo.toFixed(3)}</text>`;
  body += `<svg x="${px}" y="${py + 16}" width="${S}" height="${S}"><rect width="100%" height="100%" fill="#cfe6f5"/><path d="${rings(NEW)}" fill="#e3cf95" fill-rule="evenodd"/><path d="${rings(OLD)}" fill="none" stroke="#888" stroke-width=".8" stroke-dasharray="4 2"/><path d="${o}" fill="none" stroke="#060" stroke-width="1.2"/>${near.map((d) => `<path d="${poly(d.outline)}Z" fill="#f004" stroke="#d00" stroke-width="1"/>`).join('')}${m.map((l) => `<path d="${poly(l.map(([lat, lng]) => ({ lat, lng })))}" fill="none" stroke="#80f" stroke-width="2"/>`).join('')}${way ? way.split('/').map((q, i) => `<path d="${poly(q.split(', ').map((p) => { const [lat, lng] = p.split(' ').map(Number) as [number, number]; return { lat, lng }; }))}" fill="none" stroke="${['#00f', '#f80', '#0a0'][i]}" stroke-width="2"/>`).join('') : ''}${grid}</svg><text x="${px + 4}" y="${py + 12}" font-size="12" font-family="sans-serif">${title}</text>`;
});
const W = cols * (S + 8), H = Math.ceil(boxes.length / cols) * (S + 24);
writeFileSync(out, `<html><body style="margin:0"><svg xmlns="http://www.w3.org/2000/svg" width="${W}" height="${H}" style="background:#fff">${body}</svg></body></html>`); console.log(W, H);
