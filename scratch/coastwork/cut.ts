// cut.ts cache name=box : writes tile-name.json from cached tiles
import { readFileSync, writeFileSync } from 'node:fs';
const get = (name: string): Float64Array[] => {
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  // The offset moves on first, so each ring runs from the old offset to the new one.
  let at = 0; return Array.from(lengths, (n) => { at += n; return all.subarray(at - n, at); });
};
const rings = get(process.argv[2]!);
// Five decimals are about a metre. The plus sign turns the rounded text back into a number, so the
// JSON holds no strings.
for (const a of process.argv.slice(3)) { const [name] = a.split('='); writeFileSync(`/tmp/coastwork/tile-${name}.json`, JSON.stringify(rings.map((r) => Array.from(r, (v) => +v.toFixed(5))))); }
