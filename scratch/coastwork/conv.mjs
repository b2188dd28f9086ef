/*
 * Scales one point file from degrees, then prints how strongly the older shores' points crowd into
 * few map cells.
 */
import { readFileSync, writeFileSync } from 'node:fs';
const b = readFileSync('/tmp/coastwork/some.pts'); const a = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
// Values already scaled are normally beyond 181, so a second run leaves the file alone.
if (Math.abs(a[0]) < 181) { for (let i = 0; i < a.length; i++) a[i] = Math.round(a[i] * 10007); writeFileSync('/tmp/coastwork/some.pts', new Uint8Array(a.buffer)); }
const o = readFileSync('/tmp/coastwork/older.pts'); const p = new Float64Array(o.buffer.slice(o.byteOffset, o.byteOffset + o.length));
/**
 * Cells are 5 by 10 degrees; longitude -170 becomes 10, column 1.
 */
const t = new Float64Array(1296); for (let i = 0; i < p.length; i += 2) { let x = (p[i] + 540) % 360, y = p[i + 1] + 90; t[Math.floor(y / 5) * 36 + Math.floor(x / 10)]++; }
const s = [...t].sort((a, b) => b - a); let c = 0; const tot = p.length / 2; for (let i = 0; i < 1296; i++) { c += s[i]; if (i % 40 === 0) console.log(i, s[i], (c / tot).toFixed(3)); if (s[i] < 100) break; }
