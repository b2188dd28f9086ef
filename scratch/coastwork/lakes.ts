/*
 * Measures how far known lakes in the outlines lie from the dry shores. For each lake it takes the
 * largest outline around a given position, has shiftsBetween build a lookup against the dry shores
 * over 100 km², and prints the shift in metres at five places along the outline.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { readOutlines } from '/work/coast/tools/land/gshhg';
import { movedShores } from '/work/coast/tools/land/movedLand';
import { shiftsBetween } from '/work/coast/tools/land/shifts';
import { areaKm2, boundsOf } from '/work/coast/tools/land/shores';
const get = (name: string): Float64Array[] => {
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  let at = 0; return Array.from(lengths, (n) => { at += n; return all.subarray(at - n, at); });
};
const dry = get('dry').filter((s) => areaKm2(s) > 100);
/**
 * Even indexes hold longitudes; 350 becomes -10, to match the negative western positions in the
 * list below.
 */
const outs = (await readOutlines(300)).filter((o) => o.level === 'lake').map((o) => o.shore.map((v, i) => (i % 2 === 0 && v > 180 ? v - 360 : v)));
for (const [name, lat, lng] of [['Vänern', 58.9, 13.3], ['Vättern', 58.3, 14.5], ['Mälaren', 59.45, 17.3], ['Constance', 47.6, 9.4], ['Geneva', 46.45, 6.5], ['Superior', 48, -88], ['Michigan', 43.5, -87], ['Huron', 44.5, -82.3], ['Erie', 42.2, -81], ['Ontario', 43.6, -78], ['Caspian', 42, 50.5]] as const) {
  const mine = outs.filter((s) => { const b = boundsOf(s); return b.south < lat && b.north > lat && b.west < lng && b.east > lng; }).sort((a, b) => Math.abs(areaKm2(b)) - Math.abs(areaKm2(a)));
  const s = mine[0]!; const at = shiftsBetween([s], dry);
  // Halving, flooring and doubling gives an even index, where a point starts: with 10 numbers, 0.2
  // gives index 2. A place without a shift prints null.
  const pts = [0, 0.2, 0.4, 0.6, 0.8].map((f) => Math.floor(f * s.length / 2) * 2).map((i) => { const d = at(s[i]!, s[i + 1]!); return d ? d.map((v) => Math.round(v * 111120 * (v === d[0] ? Math.cos(lat * Math.PI / 180) : 1))).join('/') : 'null'; });
  console.log(name, s.length, pts.join('  '));
}
