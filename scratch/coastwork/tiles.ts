// whole world tiles, cached for later steps
import { readFileSync, writeFileSync } from 'node:fs';
import { landByTiles } from '/work/coast/tools/land/landByTiles';
import { areaKm2, reversed, shareShores } from '/work/coast/tools/land/shores';
/**
 * The lengths tell where one shore ends and the next starts: 8 and 10 give the numbers 0 to 7 and
 * 8 to 17.
 */
const get = (name: string): Float64Array[] => {
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  let at = 0; return Array.from(lengths, (n) => { at += n; return all.subarray(at - n, at); });
};
/**
 * Writes shores in the form that get reads, so a later step can load them by name. An existing
 * pair of files with that name is replaced.
 */
const put = (name: string, shores: readonly Float64Array[]) => {
  const lengths = Uint32Array.from(shores, (s) => s.length);
  const all = new Float64Array(lengths.reduce((a, b) => a + b, 0));
  let at = 0; for (const s of shores) { all.set(s, at); at += s.length; }
  // The views pass on the raw bytes; the numbers keep the machine's byte order, which get expects
  // when it reads them.
  writeFileSync(`/tmp/coastwork/${name}.len`, new Uint8Array(lengths.buffer));
  writeFileSync(`/tmp/coastwork/${name}.pts`, new Uint8Array(all.buffer));
  console.log(name, shores.length, all.length / 2);
};
const t0 = Date.now();
/**
 * Shores with a negative area are turned round, so that both land sources run the same way.
 */
const older = get('older').map((s) => (areaKm2(s) < 0 ? reversed(s) : s));
const coast = get('coast').map((s) => (areaKm2(s) < 0 ? reversed(s) : s));
/**
 * The size is tested without its sign, so small shores go whichever way they run; the rest are all
 * reversed.
 */
const dry = get('dry').filter((s) => Math.abs(areaKm2(s)) > 0.05).map(reversed);
console.log('sources', (Date.now() - t0) / 1000);
const land = await landByTiles({ older: shareShores(older), coast: shareShores(coast), dry: shareShores(dry) });
console.log('tiles', (Date.now() - t0) / 1000);
// Each path becomes alternating x and y. These are the units of landByTiles and not degrees,
// unlike the sources read above.
put(process.argv[2] ?? 'land', land.map((p) => Float64Array.from(p.flatMap(({ x, y }) => [x, y]))));
