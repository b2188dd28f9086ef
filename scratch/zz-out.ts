import { readFileSync, writeFileSync } from 'node:fs';
import { inflateRawSync } from 'node:zlib';
import { withDangers } from '../common/land/dangers';
import { buildLandMask } from '../common/land/landMask';
import { adoptLand, isLand, landMask } from '../common/land/landTest';
import { unpackLand } from '../common/land/packedLand';
import { clearanceNm } from '../common/land/clearance';
adoptLand(withDangers(buildLandMask(unpackLand(inflateRawSync(readFileSync(process.env.LAND!))))));
const b = readFileSync('/tmp/sea/truth.bin'); const T = new Float64Array(b.buffer, b.byteOffset, b.length / 8); const mask = landMask();
const cells = new Map<string, number[][]>(); let n = 0, off = 0;
for (let i = 0; i < T.length; i += 24) { const [x, y] = [T[i]!, T[i + 1]!]; if (Number.isNaN(x) || y < -60 || y > 72 || Math.abs(x) > 179.8) continue; n++;
  if (!isLand(y, x) && clearanceNm(mask, y, x, y, x, 0.11) > 0.1) { off++; const k = Math.floor(y) + ' ' + Math.floor(x); cells.set(k, [...(cells.get(k) ?? []), [y, x]]); } }
console.log('tried', n, 'out', off, (100 * off / n).toFixed(2), '%');
for (const [k, l] of [...cells].sort((a, b) => b[1].length - a[1].length).slice(0, 40)) console.log(k, l.length, l.slice(0, 2).map((p) => p.map((q) => q.toFixed(4)).join(' ')).join('; '));
