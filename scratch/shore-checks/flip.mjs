import { readFileSync } from 'node:fs';
const read = (f) => readFileSync(f, 'utf8').trim().split('\n').map((l) => JSON.parse(l.split('\t')[1])); const [a, b] = process.argv.slice(2, 4).map(read);
const d = (p, q) => 60 * Math.hypot(p[0] - q[0], (p[1] - q[1]) * Math.cos(p[0] * Math.PI / 180));
console.log(b.flatMap((r) => { const o = a.find((q) => q.n === r.n); if (!o.at || !r.at) return []; const m = d(o.at, r.at); return m > 0.6 && m > 0.9 * (o.nm + r.nm) ? [`${r.country} ${r.name} ${r.lat},${r.lng} ${o.nm}→${r.nm} apart ${m.toFixed(1)} ${o.at}→${r.at}`] : []; }).join('\n'));
