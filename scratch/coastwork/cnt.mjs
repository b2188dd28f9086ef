/*
 * Counts how many dry-land rings are larger than each of several areas in km². Holes count too,
 * because the sign is dropped, and a ring of 0.3 km² counts for every limit up to 0.2.
 */
import { readFileSync } from 'node:fs';
const l = readFileSync(`/tmp/coastwork/dry.len`); const n = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
const b = readFileSync(`/tmp/coastwork/dry.pts`); const s = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
let at = 0; const c = {}; for (const k of n) { let a = 0; const x = s[at], y = s[at + 1]; for (let i = at + 2; i < at + k; i += 2) a += (s[i-2]-x)*(s[i+1]-y)-(s[i]-x)*(s[i-1]-y); a = Math.abs(a / 2) * 111.12 ** 2 * Math.cos(y * Math.PI / 180); at += k; for (const m of [0, .02, .05, .1, .2, .5, 1]) if (a > m) c[m] = (c[m] ?? 0) + 1; }
console.log(c);
