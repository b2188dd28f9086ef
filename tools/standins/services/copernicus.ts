import { RAD } from '../../../common/angles';
import { DAY_MS } from '../../../common/utcTime';
import { isLand } from '../coast';
import type { StandIn } from '../standin';
import { copernicusCurrents } from './charts';

// Stand-ins for Copernicus Marine: sea level and chlorophyll.

/** The newest day with data: two days ago, as in the real service. */
const newestDay = () => `${new Date(Date.now() - 2 * DAY_MS).toISOString().slice(0, 10)}T00:00:00Z`;

/** The service's list of available days. */
const capabilities =
  () => `<?xml version="1.0"?><Capabilities xmlns:ows="http://www.opengis.net/ows/1.1"><Contents><Layer>
<Dimension><ows:Identifier>time</ows:Identifier><Default>${newestDay()}</Default><Value>2026-01-01T00:00:00Z/${newestDay()}/P1D</Value></Dimension>
</Layer></Contents></Capabilities>`;

/** A product with daily images of the sea and their values at single points. `valueAt` computes synthetic ones. */
const product = (
  valueAt: (variable: string, lat: number, lng: number) => number,
  units: string,
): StandIn => ({
  answer(request) {
    const { query } = request;
    if (query.get('REQUEST') === 'GetCapabilities') return { type: 'text/xml', body: capabilities() };
    if (query.get('request') === 'GetTile') return copernicusCurrents.answer(request);
    const [z = 0, col = 0, row = 0, i = 0, j = 0] = ['tilematrix', 'tilecol', 'tilerow', 'i', 'j'].map(
      (name) => Number(query.get(name)),
    );
    const lng = ((col + i / 256) / 2 ** z) * 360 - 180;
    const lat = Math.atan(Math.sinh(Math.PI * (1 - (2 * (row + j / 256)) / 2 ** z))) / RAD;
    const variable = query.get('layer')?.split('/').at(-1) ?? '';
    const value = isLand(lat, lng) ? null : valueAt(variable, lat, lng);
    return {
      body: { type: 'FeatureCollection', features: [{ type: 'Feature', properties: { value, units } }] },
    };
  },
});

export const copernicusSeaLevel = product(
  (variable, lat, lng) => 0.3 * Math.sin((lat + lng + variable.length) * 20 * RAD),
  'm',
);
export const copernicusChlorophyll = product((_, lat) => 0.05 + Math.abs(lat) / 40, 'mg/m³');
