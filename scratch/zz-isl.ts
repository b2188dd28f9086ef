import { readFileSync, writeFileSync } from 'node:fs';
import { inflateRawSync } from 'node:zlib';
import { withDangers } from '../common/land/dangers';
import { buildLandMask } from '../common/land/landMask';
import { adoptLand, isLand, landMask } from '../common/land/landTest';
import { unpackLand } from '../common/land/packedLand';
import { clearanceNm } from '../common/land/clearance';
const b = readFileSync('/tmp/sea/truth.bin'); const T = new Float64Array(b.buffer, b.byteOffset, b.length / 8);
for (const f of process.env.LANDS!.split(',')) {
adoptLand(withDangers(buildLandMask(unpackLand(inflateRawSync(readFileSync(f)))))); const mask = landMask();
const out: [number, string][] = []; let s = 0, rings = 0;
for (let i = 0; i < T.length; i += 2) if (Number.isNaN(T[i]!)) { const a = s, e = i; s = i + 2; if (e - a > 400) continue; rings++;
  let area = 0, cx = 0, cy = 0, inLand = false; for (let k = a; k < e; k += 2) { const [x, y] = [T[k]!, T[k + 1]!]; cx += x; cy += y; if (k > a) area += T[k - 2]! * y - x * T[k - 1]!; if (!inLand && isLand(y, x)) inLand = true; }
  if (inLand) continue; const n = (e - a) / 2; cx /= n; cy /= n; if (isLand(cy, cx) || Math.abs(cx) > 179.9) continue;
  // recompute area about the centre, km²
  area = 0; const c = Math.cos(cy / 57.29578); for (let k = a + 2; k < e; k += 2) area += ((T[k - 2]! - cx) * (T[k + 1]! - cy) - (T[k]! - cx) * (T[k - 1]! - cy)) / 2 * c; const km2 = Math.abs(area) * 111.2 ** 2;
  const clear = clearanceNm(mask, cy, cx, cy, cx, 4); if (clear * 1.852 < Math.sqrt(km2 / 3.14) * 0.9) continue; // something of it is there
  out.push([km2, `${km2.toFixed(2)} km² ${cy.toFixed(4)} ${cx.toFixed(4)} clear ${clear.toFixed(2)}`]); }
out.sort((p, q) => q[0] - p[0]); console.log(f, 'rings', rings, 'missing', out.length, '>0.1 km²', out.filter((o) => o[0] > 0.1).length);
writeFileSync('/tmp/sea/isl-' + f.split('/').pop() + '.txt', out.map((o) => o[1]).join('\n')); }
