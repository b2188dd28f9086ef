/*
 * Compares the old land with the file given as argument. For both it prints the number of rings
 * and the time to load them and build the mask, then a rough map of the far south, and last the
 * clockwise rings with their areas.
 */
import { readFileSync } from 'node:fs'; import { inflateRawSync } from 'node:zlib';
import { isLandIn, buildLandMask } from '/work/coast/common/land/landMask'; import { unpackLand } from '/work/coast/common/land/packedLand';
for (const f of ['/tmp/coastwork/old.bin', process.argv[2]!]) { const t = Date.now(); const rings = unpackLand(inflateRawSync(readFileSync(f))); const m = buildLandMask(rings) as any; console.log(f, rings.length, Date.now() - t, 'ms');
// Rows run from -89.5 north to -61.5, so the pole is at the top; each has 72 signs, 5 degrees
// apart.
let bad: string[] = []; for (let lat = -89.5; lat < -60; lat += 2) { let row = ''; for (let lng = -179.5; lng < 180; lng += 5) row += isLandIn(m, lat, lng) ? '#' : '.'; console.log(lat, row); }
const area = (r: Float32Array) => { let a = 0; for (let i = 2; i < r.length; i += 2) a += r[i-2]! * r[i+1]! - r[i]! * r[i-1]!; return a / 2; };
// The factor 12300 is about the km² in a square degree at the equator: an area of -0.02 at
// latitude 60 prints as 123 km².
console.log(rings.filter((r) => area(r) < 0).map((r) => `${(r[1]!).toFixed(2)},${r[0]!.toFixed(2)}:${(-area(r) * 12300 * Math.cos(r[1]! * Math.PI / 180)).toFixed(0)}km²`).join('  ')); }
