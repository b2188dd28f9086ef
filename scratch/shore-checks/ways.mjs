import { readFileSync } from 'node:fs';
const read = (f) => readFileSync(f, 'utf8').trim().split('\n').map((l) => JSON.parse(l.split('\t')[1]));
const [a, b] = process.argv.slice(2, 4).map(read);
for (const n of process.argv.slice(4).map(Number)) { const o = a.find((r) => r.n === n), r = b.find((q) => q.n === n); const pts = [...(o.points ?? []), ...(r.points ?? [])]; const la = pts.map((p) => p[0]), lo = pts.map((p) => p[1]); const c = Math.cos(la[0] * Math.PI / 180); const h = Math.max(Math.max(...la) - Math.min(...la), (Math.max(...lo) - Math.min(...lo)) * c) / 2 * 1.06; const y = (Math.max(...la) + Math.min(...la)) / 2, x = (Math.max(...lo) + Math.min(...lo)) / 2; const t = (p) => (p ?? [[0, 0]]).map((q) => q.join(' ')).join(', ');
  console.log(`${n} ${r.from}-${r.to} ${o.nm} ${r.nm}|${y - h} ${x - h / c} ${y + h} ${x + h / c}|${t(o.points)}/${t(r.points)}`); }
