/*
 * Lists the outlines of the older source that have at least 400 points yet enclose less than 1
 * km², and prints their number last.
 */
import { readFileSync } from 'node:fs';
const l = readFileSync(`/tmp/coastwork/older.len`); const n = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
const b = readFileSync(`/tmp/coastwork/older.pts`); const s = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
/**
 * Measuring from the first point makes the closing edge add nothing; the cosine of that point's
 * latitude corrects for the narrower degrees of longitude.
 */
let at = 0, c = 0; for (const k of n) { if (k >= 800) { let a = 0; const x = s[at], y = s[at + 1]; for (let i = at + 2; i < at + k; i += 2) a += (s[i-2]-x)*(s[i+1]-y)-(s[i]-x)*(s[i-1]-y); a = Math.abs(a / 2) * 111.12 ** 2 * Math.cos(y * Math.PI / 180); if (a < 1) { c++; console.log(k, a, x, y); } } at += k; }
console.log(c);
