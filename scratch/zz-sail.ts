import { readFileSync, appendFileSync, writeFileSync } from 'node:fs';
import { inflateRawSync } from 'node:zlib';
import { withDangers, dangersOn } from '../common/land/dangers';
import { openingsOn } from '../common/land/openings';
import { buildLandMask } from '../common/land/landMask';
import { adoptLand } from '../common/land/landTest';
import { unpackLand } from '../common/land/packedLand';
import { waysRoundLand } from '../common/land/waysRoundLand';
adoptLand(withDangers(buildLandMask(unpackLand(inflateRawSync(readFileSync(process.env.LAND!))))));
const pairs = JSON.parse(readFileSync(process.env.PAIRS!, 'utf8')) as [string, number, number, string, number, number][];
const out = process.env.OUT!; writeFileSync(out, '');
for (const [a, la, lo, b, lb, ob] of pairs) {
  const t = performance.now(); let r: any = {};
  try { const [w] = waysRoundLand({ lat: la, lng: lo }, { lat: lb, lng: ob }, { isDrawn: true, maxPlacesVisited: 300_000 });
    if (w) r = { nm: w.distanceNm, inland: w.inlandNm, points: w.points.map((p) => [p.lat, p.lng]), names: openingsOn(w.points as any).map((o: any) => o.name) };
  } catch (e) { r = { error: String(e) }; }
  appendFileSync(out, JSON.stringify({ a, b, ms: Math.round(performance.now() - t), ...r }) + '\n');
}
