import { readFileSync } from 'node:fs';
const read = (f) => readFileSync(f, 'utf8').trim().split('\n').map((l) => JSON.parse(l.split('\t')[1]));
const [a, b] = process.argv.slice(2, 4).map(read); let n = 0;
for (const r of b) { const o = a.find((q) => q.n === r.n); if ((o.nm !== null && r.nm === null) || r.nm > o.nm + 1 || (process.argv[4] && r.nm > o.nm + +process.argv[4])) { n++; console.log(r.country, r.name, r.lat, r.lng, o.nm, '→', r.nm, JSON.stringify(r.at)); } }
console.log(n, 'lose; nearer by a mile', b.filter((r) => { const o = a.find((q) => q.n === r.n); return r.nm !== null && (o.nm === null || r.nm < o.nm - 1); }).length);
