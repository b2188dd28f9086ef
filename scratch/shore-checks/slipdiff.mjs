import { readFileSync } from 'node:fs';
const read = (f) => readFileSync(f, 'utf8').trim().split('\n').map((l) => JSON.parse(l.split('\t')[1])); const [a, b] = process.argv.slice(2, 4).map(read);
const num = (x) => (x === 'budget' || x === null ? 999 : x);
for (const r of b) { const o = a.find((q) => q.n === r.n); if (num(o.nm) > 2.5 && num(r.nm) < 0.7 * num(o.nm)) console.log(`${r.n} ${r.name} leg ${r.leg} d ${r.d}: ${o.nm} → ${r.nm} inland ${JSON.stringify(o.inland)} ${JSON.stringify(r.inland)} ${r.pts}`); }
