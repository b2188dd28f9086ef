import { readFileSync, writeFileSync } from 'node:fs';
import { inflateRawSync } from 'node:zlib';
import { unpackLand } from '../common/land/packedLand';
const R = unpackLand(inflateRawSync(readFileSync(process.env.LAND!))); let n = 0; for (const r of R) n += r.length + 2;
const a = new Float64Array(n); let k = 0; for (const r of R) { a.set(r as any, k); k += r.length; a[k++] = NaN; a[k++] = NaN; }
writeFileSync(process.env.OUT!, Buffer.from(a.buffer)); console.log(R.length, n, [...R[0]!.slice(0, 6)]);
