/*
 * Runs landByTiles on a small part of the world, around Iceland and Alborán, as a quick trial of
 * the whole path from sources to joined land. It prints the seconds taken, the number of paths,
 * the most points in one path and how many paths start near Alborán's latitude.
 */
import { readFileSync } from 'node:fs';
import { landByTiles } from '/work/coast/tools/land/landByTiles';
import { areaKm2, landLeft, reversed, shareShores } from '/work/coast/tools/land/shores';
const get = (name: string): Float64Array[] => {
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  let at = 0; return Array.from(lengths, (n) => { at += n; return all.subarray(at - n, at); });
};
/**
 * The first point alone decides, so a shore is taken whole or not at all. Longitudes are folded
 * first: 340 becomes -20.
 */
const ok = (s: Float64Array) => { const x = ((s[0]! + 540) % 360) - 180, y = s[1]!; return (y > 62 && y < 67.5 && x > -26 && x < -12) || (y > 35.5 && y < 36.5 && x > -4 && x < -2); };
const t = Date.now();
const land = await landByTiles({ older: shareShores(get('older').filter(ok).map(landLeft)), coast: shareShores(get('coast').filter(ok).map(landLeft)), dry: shareShores(get('dry').filter(ok).filter((s) => Math.abs(areaKm2(s)) > 0.05).map(reversed)) });
console.log((Date.now() - t) / 1000, land.length, 'largest', Math.max(...land.map((p) => p.length)), 'Alborán', land.filter((p) => Math.abs(p[0]!.y / 10007 - 35.94) < 0.1).length);
