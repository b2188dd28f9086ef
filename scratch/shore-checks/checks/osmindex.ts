import { readFileSync, writeFileSync } from 'node:fs';
for (const name of ['earth-lands-10m', 'earth-coastlines-1m']) {
  const tiles = new Map<number, number[]>();
  const line = (pts: [number, number][]) => { for (let i = 1; i < pts.length; i++) { const [x1, y1] = pts[i - 1]!, [x2, y2] = pts[i]!;
    const r0 = Math.floor(Math.min(y1, y2)), r1 = Math.floor(Math.max(y1, y2)), c0 = Math.floor(Math.min(x1, x2)), c1 = Math.floor(Math.max(x1, x2));
    for (let r = r0; r <= r1; r++) for (let c = c0; c <= c1 && c1 - c0 < 180; c++) { const k = (r + 90) * 360 + c + 180; let t = tiles.get(k); if (!t) tiles.set(k, (t = [])); t.push(x1, y1, x2, y2); } } };
  const add = (g: any): void => { if (g.features) return g.features.forEach((f: any) => add(f.geometry)); if (g.geometries) return g.geometries.forEach(add); if (g.type === 'Feature') return add(g.geometry);
    if (g.type === 'Polygon') return g.coordinates.forEach(line); if (g.type === 'MultiPolygon') return g.coordinates.forEach((p: any) => p.forEach(line)); if (g.type === 'LineString') return line(g.coordinates); if (g.type === 'MultiLineString') return g.coordinates.forEach(line); throw new Error(g.type); };
  add(JSON.parse(readFileSync(`/tmp/geomaps/${name}/map.geo.json`, 'utf8')));
  const head: Record<string, [number, number]> = {}; let at = 0; const parts: Buffer[] = [];
  for (const [k, t] of tiles) { const f = Float32Array.from(t); head[k] = [at, f.length]; parts.push(Buffer.from(f.buffer)); at += f.length * 4; }
  writeFileSync(`/tmp/shore/osm-${name}.bin`, Buffer.concat(parts)); writeFileSync(`/tmp/shore/osm-${name}.json`, JSON.stringify(head)); console.log(name, tiles.size, at);
}
