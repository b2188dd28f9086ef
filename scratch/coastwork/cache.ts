/*
 * Prepares the shorelines of three sources as plain binary files, so that later scripts can load
 * them without parsing the sources again. Each set becomes two files: the point file holds all
 * coordinates end to end, and the length file says how many numbers belong to each shore.
 */
import { writeFileSync } from 'node:fs';
import { readOutlines } from '/work/coast/tools/land/gshhg';
import { readCoast, readDryLand } from '/work/coast/tools/land/openStreetMap';
const put = (name: string, shores: readonly Float64Array[]) => {
  // Lengths count numbers, not points: a shore of 4 points has length 8.
  const lengths = Uint32Array.from(shores, (s) => s.length);
  const all = new Float64Array(lengths.reduce((a, b) => a + b, 0));
  let at = 0; for (const s of shores) { all.set(s, at); at += s.length; }
  writeFileSync(`/tmp/coastwork/${name}.len`, new Uint8Array(lengths.buffer));
  writeFileSync(`/tmp/coastwork/${name}.pts`, new Uint8Array(all.buffer));
  console.log(name, shores.length, all.length / 2);
};
put('older', (await readOutlines(0)).filter((o) => o.level === 'land').map((o) => o.shore));
put('coast', readCoast());
const dry = readDryLand();
const area = (s: Float64Array) => { let a = 0; const x=s[0]!, y=s[1]!; for (let i = 2; i < s.length; i += 2) a += (s[i-2]!-x) * (s[i+1]!-y) - (s[i]!-x) * (s[i-1]!-y); return a/2*111.12**2*Math.cos(y*Math.PI/180); };
/**
 * Buckets are cumulative: a clockwise ring of 5 km² counts in the first four, above 0.001, 0.01,
 * 0.1 and 1 km².
 */
let ccw = 0, cw = 0; const h: number[] = [0,0,0,0,0,0,0]; for (const s of dry) { const a = area(s); if (a > 0) ccw++; else { cw++; for (let k = 0; k < 7; k++) if (-a > 10 ** (k-3)) h[k]!++; } }
console.log({ ccw, cw, h });
put('dry', dry);
