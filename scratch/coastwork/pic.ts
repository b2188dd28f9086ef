// node tools/run.mjs /tmp/coastwork/pic.ts name=s,w,n,e[=land.bin] ... : old (red line), new (tan fill), real (blue line)
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { execFileSync } from 'node:child_process';
import { inflateRawSync } from 'node:zlib';
import { unpackLand } from '/work/coast/common/land/packedLand';
/**
 * The .len file holds how many numbers, not points, each ring has; the rings returned are views
 * into one array.
 */
const get = (name: string): Float64Array[] => {
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  let at = 0; return Array.from(lengths, (n) => { at += n; return all.subarray(at - n, at); });
};
const old = unpackLand(inflateRawSync(readFileSync('/tmp/coastwork/old.bin')));
const dry = get('dry'); const coast = get('coast');
const svgs: string[] = [];
for (const arg of process.argv.slice(2)) {
  const [name, box, file] = arg.split('=');
  const [s, w, n, e] = box!.split(',').map(Number) as [number, number, number, number];
  const shrink = Math.cos((s + n) / 2 * Math.PI / 180);
  // The picture is 900 pixels tall and its width follows from the middle latitude. A box from 59
  // to 61 north and 10 to 12 east has k = 450 and shrink = 0.5, so it is 450 pixels wide.
  const H = 900, k = H / (n - s), W = Math.round((e - w) * k * shrink);
  // Turns a ring in degrees into SVG path data in pixels, with north at the top. A ring whose
  // bounds miss the box gives an empty string.
  const d = (ring: ArrayLike<number>) => {
    let [x0, x1, y0, y1] = [1e9, -1e9, 1e9, -1e9];
    for (let i = 0; i < ring.length; i += 2) { const x = ring[i]!, y = ring[i + 1]!; if (x < x0) x0 = x; if (x > x1) x1 = x; if (y < y0) y0 = y; if (y > y1) y1 = y; }
    if (x1 < w || x0 > e || y1 < s || y0 > n) return '';
    let out = ''; let side = 0, skipped: string | null = null;
    for (let i = 0; i < ring.length; i += 2) {
      const x = ring[i]!, y = ring[i + 1]!;
      // One bit for each side of the box that the point lies beyond: west 1, east 2, south 4,
      // north 8. A corner sets two bits, and 0 means inside.
      const b = (x < w ? 1 : 0) | (x > e ? 2 : 0) | (y < s ? 4 : 0) | (y > n ? 8 : 0);
      const p = `${((x - w) * k * shrink).toFixed(1)},${((n - y) * k).toFixed(1)} `;
      // While points stay beyond a common side, the line between them cannot enter the box, so
      // only the first and last of such a run are written. With the codes 1, 1, 1, 0 the second
      // point is dropped; the third is held back and written before the fourth, so that the line
      // enters the box at the right place.
      if (b & side) { skipped = p; side &= b; } else { if (skipped) out += skipped; skipped = null; side = b; out += p; }
    }
    return out ? `M${out}${skipped ?? ''}Z` : '';
  };
  // Without a land file the rings come from tile-name.json, which must hold degrees like the other
  // sources; without that either, no land is filled.
  const rings: ArrayLike<number>[] = file ? unpackLand(inflateRawSync(readFileSync(file))) : existsSync(`/tmp/coastwork/tile-${name}.json`) ? JSON.parse(readFileSync(`/tmp/coastwork/tile-${name}.json`, 'utf8')) : [];
  // The even-odd rule leaves rings inside other rings open, whichever way they run.
  const path = (rings: readonly ArrayLike<number>[], style: string) => `<path fill-rule="evenodd" style="${style}" d="${rings.map(d).join('')}"/>`;
  // The height of the box sets the spacing for both directions: 2 degrees give lines every 0.5,
  // half a degree gives 0.1.
  const grid = []; const step = (n - s) > 1 ? 0.5 : (n - s) > 0.4 ? 0.1 : 0.05;
  for (let y = Math.ceil(s / step) * step; y < n; y += step) grid.push(`<text x="2" y="${(n - y) * k}" font-size="11">${y.toFixed(2)}</text><path d="M0,${(n - y) * k}H${W}" stroke="#0003"/>`);
  for (let x = Math.ceil(w / step) * step; x < e; x += step) grid.push(`<text y="12" x="${(x - w) * k * shrink}" font-size="11">${x.toFixed(2)}</text><path d="M${(x - w) * k * shrink},0V${H}" stroke="#0003"/>`);
  // Later paths cover earlier ones: first the filled land, then old in red, dry in blue, coast in
  // green, and the grid on top.
  writeFileSync(`/tmp/coastwork/${name}.svg`, `<svg xmlns="http://www.w3.org/2000/svg" width="${W}" height="${H}"><rect width="${W}" height="${H}" fill="#dff"/>${path(rings, 'fill:#e8c860;stroke:#740;stroke-width:.6')}${path(old, 'fill:none;stroke:red;stroke-width:.8')}${path(dry, 'fill:none;stroke:#00f;stroke-width:.8')}${path(coast, 'fill:none;stroke:#0a0;stroke-width:1')}${grid.join('')}</svg>`);
  execFileSync('chromium', ['--headless', '--no-sandbox', '--disable-gpu', `--window-size=${W},${H}`, '--hide-scrollbars', `--screenshot=/tmp/coastwork/${name}.png`, `file:///tmp/coastwork/${name}.svg`], { stdio: 'ignore' });
}
