import { readFileSync, writeFileSync } from 'node:fs';
import { landIn } from '/work/coast/tools/land/movedLand';
import { areaKm2, reversed, shareShores } from '/work/coast/tools/land/shores';
import { joinedAtSeams } from '/work/coast/tools/land/strips';
const get = (name: string): Float64Array[] => {
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  let at = 0; return Array.from(lengths, (n) => { at += n; return all.subarray(at - n, at); });
};
const older = get('older').map((s) => (areaKm2(s) < 0 ? reversed(s) : s));
const coast = get('coast').map((s) => (areaKm2(s) < 0 ? reversed(s) : s));
const dry = get('dry').filter((s) => Math.abs(areaKm2(s)) > 0.05).map(reversed);
const src = { older: shareShores(older), coast: shareShores(coast), dry: shareShores(dry) };
const find = (t: any) => landIn(src, t);
const anew = new Set(['70 -30', '5 -170', '40 -70']);
const tiles = readFileSync('/tmp/coastwork/tiles2.log', 'utf8').split('\n').flatMap((l) => { const m = /^(\d+) (-?[\d.]+) (-?\d+) \d+ \d\d:/.exec(l); return m ? [m.slice(1, 4).map(Number)] : []; }).sort((a, b) => a[0]! - b[0]!);
console.log(tiles.length);
const land = tiles.flatMap(([, south, west]) => south! < -60 || anew.has(`${south} ${west}`) ? find({ south: south!, west: west!, north: Math.round(south!) + 5, east: west! + 10 }) : (JSON.parse(readFileSync(`/tmp/coastwork/t2/${south}_${west}.json`, 'utf8')) as number[][]).map((p) => Array.from({ length: p.length / 2 }, (_, i) => ({ x: p[2 * i]!, y: p[2 * i + 1]! }))));
console.log('computed', new Date().toISOString());
const joined = joinedAtSeams(land);
writeFileSync('/tmp/coastwork/land3.len', new Uint8Array(Uint32Array.from(joined, (p) => p.length * 2).buffer));
const all = new Float64Array(joined.reduce((n, p) => n + 2 * p.length, 0)); let at = 0; for (const p of joined) for (const { x, y } of p) { all[at++] = x; all[at++] = y; }
writeFileSync('/tmp/coastwork/land3.pts', new Uint8Array(all.buffer)); console.log(joined.length, all.length / 2);
