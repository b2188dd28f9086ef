import { readFileSync } from 'node:fs';
const read = (f) => readFileSync(f, 'utf8').trim().split('\n').map((l) => JSON.parse(l.split('\t')[1])); const [a, b] = process.argv.slice(2, 4).map(read);
for (const r of b) { const o = a.find((q) => q.n === r.n); if (o.names.includes(r.name) && !r.names.includes(r.name)) console.log(`${r.n} ${r.name} d ${r.d}: ${o.nm} → ${r.nm} inland ${JSON.stringify(r.inland)} ${r.pts}`); }
