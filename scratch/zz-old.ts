import { readFileSync } from 'node:fs';
import { inflateRawSync } from 'node:zlib';
import { withDangers } from '../common/land/dangers';
import { buildLandMask } from '../common/land/landMask';
import { adoptLand, isLand, landMask } from '../common/land/landTest';
import { unpackLand } from '../common/land/packedLand';
import { clearanceNm } from '../common/land/clearance';
adoptLand(withDangers(buildLandMask(unpackLand(inflateRawSync(readFileSync('/work/out/land.bin')))))); const m = landMask();
const cells = new Map<string, string[]>(); let n = 0;
for (const r of unpackLand(inflateRawSync(readFileSync('/tmp/sea/old.bin')))) { if (r.length > 200) continue; let x = 0, y = 0; for (let i = 0; i < r.length; i += 2) { x += r[i]!; y += r[i + 1]!; } x /= r.length / 2; y /= r.length / 2; if (y < -60 || y > 75 || Math.abs(x) > 179.9 || isLand(y, x)) continue;
  const c = clearanceNm(m, y, x, y, x, 1); if (c < 0.5) continue; n++; const k = Math.floor(y) + ' ' + Math.floor(x); cells.set(k, [...(cells.get(k) ?? []), `${y.toFixed(3)},${x.toFixed(3)}(${c.toFixed(1)})`]); }
console.log('old islets with nothing new within 0.5 NM', n); for (const [k, l] of [...cells].sort((a, b) => b[1].length - a[1].length).slice(0, 45)) console.log(k, l.length, l.slice(0, 4).join(' '));
