import { isLand } from '../coast';
import type { StandIn } from '../standin';

/** The sea deepens with the distance from the nearest degree of land, about. */
export const seaDepths: StandIn = {
  answer({ query }) {
    const results = (query.get('locations') ?? '').split('|').map((place) => {
      const [lat = 0, lng = 0] = place.split(',').map(Number);
      const isNearLand = [-1, 0, 1].some((north) =>
        [-1, 0, 1].some((east) => isLand(lat + north, lng + east)),
      );
      const elevation = isLand(lat, lng) ? 200 : isNearLand ? -98 : -3500;
      return { elevation, dataset: 'gebco2020', location: { lat, lng } };
    });
    return { body: { status: 'OK', results } };
  },
};

/** Fish of the Atlantic, which nobody has recorded elsewhere. */
const ATLANTIC = ['127029', '127023', '126975', '127013'];

/** The corners of an area that is asked for. */
function corners(query: URLSearchParams) {
  const numbers = (query.get('geometry')?.match(/-?[\d.]+/g) ?? []).map(Number);
  const lngs = numbers.filter((_, i) => i % 2 === 0);
  const lats = numbers.filter((_, i) => i % 2 === 1);
  return {
    south: Math.min(...lats),
    north: Math.max(...lats),
    west: Math.min(...lngs),
    east: Math.max(...lngs),
  };
}

export const obis: StandIn = {
  answer({ query }) {
    const { south, north, west, east } = corners(query);
    const isAtlantic = west < 40 && east > -80 && north > 0;
    const isThere = isAtlantic || !ATLANTIC.includes(query.get('taxonid') ?? '');
    const record = {
      ...{ aphiaID: Number(query.get('taxonid')), eventDate: '2019-07-14', depth: 12 },
      ...{ decimalLatitude: (south + north) / 2, decimalLongitude: (west + east) / 2 },
    };
    return { body: { total: isThere ? 1 : 0, results: isThere ? [record] : [] } };
  },
};
