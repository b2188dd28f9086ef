// node tools/run.mjs /tmp/coastwork/dev.ts  s,w,n,e out
import { readFileSync, writeFileSync } from 'node:fs';
import { landFinder } from '/work/coast/tools/land/movedLand';
import { areaKm2, reversed, shareShores } from '/work/coast/tools/land/shores';
const get = (name: string): Float64Array[] => {
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  let at = 0; return Array.from(lengths, (n) => { at += n; return all.subarray(at - n, at); });
};
const t0 = Date.now();
/**
 * Shores with a negative area are turned round, so that all of these run the same way.
 */
const older = get('older').map((s) => (areaKm2(s) < 0 ? reversed(s) : s));
const coast = get('coast').map((s) => (areaKm2(s) < 0 ? reversed(s) : s));
/**
 * Here every ring is reversed, whatever its sign, so holes still run opposite to outer rings.
 * Those up to 0.05 km² are dropped first.
 */
const dry = get('dry').filter((s) => Math.abs(areaKm2(s)) > 0.05).map(reversed);
console.log('sources', (Date.now() - t0) / 1000);
/**
 * The finder is built once from all three sources, and then answers for each box of the command
 * line.
 */
const find = landFinder({ older: shareShores(older), coast: shareShores(coast), dry: shareShores(dry) });
console.log('ready', (Date.now() - t0) / 1000);
for (const arg of process.argv.slice(2)) {
  const [name, box] = arg.split('=');
  const [south, west, north, east] = box!.split(',').map(Number) as [number, number, number, number];
  const land = find({ south, west, north, east });
  console.log(name, land.length, land.reduce((n, p) => n + p.length, 0), 'points', (Date.now() - t0) / 1000);
  // The first point is repeated at the end to close the ring, and the coordinates are divided back
  // into degrees.
  writeFileSync(`/tmp/coastwork/tile-${name}.json`, JSON.stringify(land.map((p) => [...p, p[0]!].flatMap(({ x, y }) => [+(x / 10007).toFixed(5), +(y / 10007).toFixed(5)]))));
}

/**
 * These paths use another scale: 22224 units for a degree of latitude, which makes a unit 5
 * metres. Longitude is also divided by the cosine of the middle latitude. The box is that of the
 * last argument.
 */
const d = (globalThis as any).dump; const [, bx] = process.argv.at(-1)!.split('='); const [s0,w0,n0,e0] = bx!.split(',').map(Number) as any; const k = 60*1852/5, sh = Math.cos((s0+n0)/2*Math.PI/180);
// Written only when something has set a global dump, with one file for each of its keys.
if (d) for (const [key, paths] of Object.entries(d) as any) writeFileSync(`/tmp/coastwork/tile-d${key}.json`, JSON.stringify(paths.map((p: any) => [...p, p[0]].flatMap((q: any) => [+(q.x / k / sh).toFixed(5), +(q.y / k).toFixed(5)]))));
