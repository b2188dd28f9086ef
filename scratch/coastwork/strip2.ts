// strip.ts lay operation left [width] : one strip, timed by step
import { readFileSync } from 'node:fs';
import { Clipper, FillRule, JoinType, EndType, type Path } from '/work/coast/tools/land/clipper';
import { areaKm2 } from '/work/coast/tools/land/stripOperations';
/**
 * Reads rings as paths of x and y objects, the form that Clipper takes; k counts numbers, so a
 * path has k / 2 points.
 */
const get = (name: string): Path[] => {
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const n = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const s = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  let at = 0; return Array.from(n, (k) => { const p: Path = []; for (let i = at; i < at + k; i += 2) p.push({ x: s[i]!, y: s[i + 1]! }); at += k; return p; });
};
const U = 10007; const layers = [0, 1, 2, 3, 4].map((i) => get(`lay${i}`));
/**
 * Each line starts with the time of day, so the time a step took is the difference from the line
 * before.
 */
const log = (...a: unknown[]) => console.log(new Date().toISOString().slice(11, 23), ...a);
const tops = (process.argv[3] ?? '-90,90').split(',').map(Number);
for (const west of process.argv[2]!.split(',').map(Number)) {
  // The strip is 5 degrees wide plus 0.2 on each side: west = 10 covers 9.8 to 15.2. Latitudes
  // come from the second argument, or reach from pole to pole.
  const box = { left: (west - 0.2) * U, right: (west + 5.2) * U, top: Math.round(tops[0]! * U) - 1, bottom: tops[1]! * U };
  // Paths outside the box are dropped and those wholly inside are kept as they are; only paths
  // across the border go through rectClip, which saves time and leaves the others unchanged.
  const [shores, walls, waters, islands, openings] = layers.map((ps) => ps.flatMap((p) => { const b = Clipper.getBounds(p); return b.right < box.left || b.left > box.right || b.bottom < box.top || b.top > box.bottom ? [] : b.left >= box.left && b.right <= box.right && b.top >= box.top && b.bottom <= box.bottom ? [p] : Clipper.rectClip(box, p); })) as Path[][];
  const count = (ps: Path[]) => `${ps.length}/${ps.reduce((n, p) => n + p.length, 0)}`;
  log(west, count(shores!), count(islands!));
  // The order matters: waters are cut from the shores and walls before the islands join, so
  // islands within these waters stay.
  const main = Clipper.union([...shores!, ...walls!], FillRule.NonZero); log(' union', count(main));
  const cut = Clipper.difference(main, waters!, FillRule.NonZero).filter((p) => areaKm2(p) >= 0.2); log(' waters', count(cut));
  // MODE picks how the islands join, to compare the cost: all at once with the land (union),
  // united among themselves first (two), or without the land (isl). With one, each island is tried
  // alone against the land; these results are thrown away, and the run ends at island 33 after
  // printing it.
  const mode = process.env.MODE; let land: Path[] = []; if (mode === 'union') land = Clipper.union([...cut, ...islands!], FillRule.NonZero); if (mode === 'two') land = Clipper.union([...cut, ...Clipper.union(islands!, FillRule.NonZero)], FillRule.NonZero); if (mode === 'isl') land = Clipper.union(islands!, FillRule.NonZero); if (mode === 'one') { for (const [i, p] of islands!.entries()) { if (i === 33) { console.log(JSON.stringify(p), areaKm2(p)); process.exit(); } Clipper.union([...cut, p], FillRule.NonZero); } } log(mode, count(land));
  const sw = Clipper.inflatePaths(land, 2, JoinType.Miter, EndType.Polygon); log(' swollen', count(sw));
}
