import { readFileSync, appendFileSync, writeFileSync } from 'node:fs';
import { readLand } from '../common/land/readLand';
import { dangersIn } from '../ui/geo/ways/osmDangers';
import { addChartedDangers } from '../common/land/chartedDangers';
import { waysRoundLand } from '../common/land/waysRoundLand';
import { waysRoundDangers } from '../common/land/waysRoundDangers';
readLand();
const moles = JSON.parse(readFileSync('/work/shared/reference/moles.json', 'utf8')) as [number, number][][];
const t0 = performance.now();
const ds: any[] = []; for (let i = 0; i < moles.length; i += 2000) ds.push(...dangersIn(JSON.stringify({ elements: moles.slice(i, i + 2000).map((m) => ({ type: 'way', tags: { man_made: 'breakwater' }, geometry: m.map(([lat, lon]) => ({ lat, lon })) })) })));
addChartedDangers(ds as any, 0); console.log('dangers', (ds as any).length, performance.now() - t0 | 0, 'ms');
const harbours = (JSON.parse(readFileSync('data/harbours.json', 'utf8')) as any[]).filter((h) => h.lat && moles.some((m) => Math.hypot(m[0]![0] - h.lat, (m[0]![1] - h.lng) * Math.cos(h.lat / 57.3)) * 60 < 1.2));
console.log('harbours', harbours.length);
const nm = (a: number[], b: number[]) => 60 * Math.hypot(a[0]! - b[0]!, (a[1]! - b[1]!) * Math.cos(a[0]! / 57.3));
const side = (a: number[], b: number[], c: number[]) => (b[1]! - a[1]!) * (c[0]! - a[0]!) - (b[0]! - a[0]!) * (c[1]! - a[1]!);
const cut = (a: number[], b: number[], c: number[], d: number[]) => side(a, b, c) > 0 !== side(a, b, d) > 0 && side(c, d, a) > 0 !== side(c, d, b) > 0;
function crosses(w: any) { const p = w.points.map((q: any) => [q.lat, q.lng]); const hits: string[] = [];
  for (let i = 1; i < p.length; i++) for (const m of moles) { if (Math.abs(m[0]![0] - p[i][0]) > 4 || Math.abs(m[0]![1] - p[i][1]) > 6) continue;
    for (let k = 1; k < m.length; k++) if (cut(p[i - 1], p[i], m[k - 1]!, m[k]!)) { const at = m[k]!; if (nm(at, p[0]) > w.inlandNm[0] + 0.1 && nm(at, p.at(-1)) > w.inlandNm[1] + 0.1) { hits.push(at.map((x) => x.toFixed(4)).join(' ')); break; } } }
  return hits; }
let s = 99; const r = () => (s = (s * 48271) % 2147483647) / 2147483647; let n = 0, before = 0, after = 0, lost = 0, longer = 0, tl = 0, td = 0, worst = 0;
writeFileSync('/tmp/sea/moles.out', '');
while (n < 400) { const [a, b] = [harbours[Math.floor(r() * harbours.length)], harbours[Math.floor(r() * harbours.length)]]; const d = nm([a.lat, a.lng], [b.lat, b.lng]); if (d < 5 || d > 90 || Math.abs(a.lng - b.lng) > 100) continue;
  n++; try { let t = performance.now(); const [w] = waysRoundLand(a, b, { isDrawn: true, maxPlacesVisited: 60000 }); tl += performance.now() - t; t = performance.now(); const [c] = waysRoundDangers(a, b, { isDrawn: true, maxPlacesVisited: 60000 }); const dt = performance.now() - t; td += dt; worst = Math.max(worst, dt);
  if (!w) continue; const x = crosses(w); if (x.length) before++; if (!c) { lost++; appendFileSync('/tmp/sea/moles.out', `LOST ${a.name} → ${b.name}\n`); continue; } const y = crosses(c); if (y.length) { after++; appendFileSync('/tmp/sea/moles.out', `STILL ${a.name} → ${b.name} ${y.join('; ')} named ${c.dangers.length}\n`); }
  if (c.distanceNm > w.distanceNm * 1.05 + 1) { longer++; appendFileSync('/tmp/sea/moles.out', `LONGER ${a.name} → ${b.name} ${w.distanceNm.toFixed(1)} ${c.distanceNm.toFixed(1)}\n`); }
  if (c.inlandNm[0] > w.inlandNm[0] + 0.3 || c.inlandNm[1] > w.inlandNm[1] + 0.3) appendFileSync('/tmp/sea/moles.out', `INLAND ${a.name} → ${b.name} ${w.inlandNm} ${c.inlandNm}\n`); } catch (e) { appendFileSync('/tmp/sea/moles.out', `ERR ${a.name} → ${b.name} ${e}\n`); }
  if (n % 25 === 0) appendFileSync('/tmp/sea/moles.out', `# ${n}: before ${before} after ${after} lost ${lost} longer ${longer} ms ${tl | 0} ${td | 0} worst ${worst | 0}\n`); }
