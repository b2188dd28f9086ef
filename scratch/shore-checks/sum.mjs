import { readFileSync } from 'node:fs';
const read = (f) => readFileSync(f, 'utf8').trim().split('\n').map((l) => JSON.parse(l.split('\t')[1])).filter((r) => r.n);
const [a, b] = process.argv.slice(2).map(read);
for (const x of [a, b]) if (x) console.log('ways', x.filter((r) => r.nm).length, 'none', x.filter((r) => r.nm === null).length, 'gave up', x.filter((r) => r.gaveUp).length, 'cross', x.filter((r) => r.crosses).length, 'closed', x.filter((r) => r.closed).length, 'nm', Math.round(x.reduce((s, r) => s + (r.nm ?? 0), 0)), 's', Math.round(x.reduce((s, r) => s + r.ms, 0) / 1000));
if (b) for (const r of b) { const o = a.find((q) => q.n === r.n); if (o && ((o.nm && !r.nm) || (!o.nm && r.nm) || Math.abs(r.nm / o.nm - 1) > 0.1)) console.log(r.n, r.from, '→', r.to, o.nm, '→', r.nm ?? r.gaveUp ?? 'none', 'inland', JSON.stringify(o.inland), JSON.stringify(r.inland)); }
