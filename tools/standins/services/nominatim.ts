/*
 * Finds harbour towns by text or by position in a small fixed table. `/search` compares the query
 * with the table's rows, and other paths are treated as a reverse lookup of the nearest town. Both
 * build their results with `place`, whose output depends slightly on the requested format.
 */
import { haversineNm } from '../../../common/sphere';
import type { StandIn } from '../standin';

// Stand-in for OpenStreetMap's place search.

/** Some real harbour towns. */
const TOWNS: [name: string, region: string, country: string, code: string, lat: number, lng: number][] = [
  ['Brest', 'Bretagne', 'France', 'fr', 48.3905, -4.4861],
  ['Concarneau', 'Bretagne', 'France', 'fr', 47.8754, -3.9186],
  ['La Rochelle', 'Nouvelle-Aquitaine', 'France', 'fr', 46.1591, -1.1517],
  ['Marseille', "Provence-Alpes-Côte d'Azur", 'France', 'fr', 43.2962, 5.37],
  ['Le Marin', 'Martinique', 'France', 'fr', 14.4681, -60.8722],
  ['Falmouth', 'England', 'United Kingdom', 'gb', 50.1536, -5.0711],
  ['Plymouth', 'England', 'United Kingdom', 'gb', 50.3714, -4.1424],
  ['A Coruña', 'Galicia', 'España', 'es', 43.3713, -8.4188],
  ['Las Palmas de Gran Canaria', 'Canarias', 'España', 'es', 28.1289, -15.4349],
  ['Lisboa', 'Lisboa', 'Portugal', 'pt', 38.7078, -9.1366],
  ['Horta', 'Açores', 'Portugal', 'pt', 38.535, -28.63],
  ['Mindelo', 'São Vicente', 'Cabo Verde', 'cv', 16.8878, -24.9883],
  ['Gibraltar', 'Gibraltar', 'Gibraltar', 'gi', 36.1408, -5.3536],
  ['Newport', 'Rhode Island', 'United States', 'us', 41.4901, -71.3128],
  ['Papeete', 'Îles du Vent', 'Polynésie française', 'pf', -17.5373, -149.5659],
  ['Suva', 'Central Division', 'Fiji', 'fj', -18.1416, 178.4415],
];

type Town = (typeof TOWNS)[number];

/**
 * The ids come from the coordinates, so they stay the same between requests: Brest at 48.3905 gets
 * `place_id` 483905.
 */
function place([name, region, country, code, lat, lng]: Town, format: string) {
  return {
    place_id: Math.round(Math.abs(lat * 1e4)),
    licence: 'Data © OpenStreetMap contributors, ODbL 1.0. http://osm.org/copyright',
    osm_type: 'relation',
    osm_id: Math.round(Math.abs(lng * 1e4)),
    lat: lat.toFixed(7),
    lon: lng.toFixed(7),
    [format === 'jsonv2' ? 'category' : 'class']: 'boundary',
    type: 'administrative',
    place_rank: 16,
    importance: 0.5,
    addresstype: 'town',
    name,
    display_name: `${name}, ${region}, ${country}`,
    address: { town: name, state: region, country, country_code: code },
    boundingbox: [lat - 0.05, lat + 0.05, lng - 0.05, lng + 0.05].map((edge) => edge.toFixed(7)),
  };
}

/**
 * NFD splits a letter from its accent, so the accent can be dropped: "A Coruña" becomes "a
 * coruna".
 */
const plain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

export const nominatim: StandIn = {
  refusesUnnamed: 403, // the status for a client that doesn't identify itself
  answer({ path, query }) {
    // Without a `format`, a reverse lookup means XML and a search means JSON.
    const format = query.get('format') ?? (path === '/reverse' ? 'xml' : 'jsonv2');
    if (!format.startsWith('json'))
      return { type: 'text/xml', body: '<?xml version="1.0" ?><reversegeocode/>' };
    if (path === '/search') {
      const searchText = plain(query.get('q') ?? '').trim();
      // An empty search must be excluded, since every string includes the empty one. The text has
      // to occur in the row as joined by spaces: "brest bretagne" matches, "brest france" doesn't.
      const towns = TOWNS.filter((town) => searchText && plain(town.join(' ')).includes(searchText));
      return { body: towns.slice(0, Number(query.get('limit') ?? 10)).map((town) => place(town, format)) };
    }
    const [lat, lng] = [Number(query.get('lat')), Number(query.get('lon'))];
    // Sorted by distance first, so `find` returns the nearest town, and only if it is less than 15
    // nautical miles away.
    const near = TOWNS.map((town) => ({ town, nm: haversineNm(lat, lng, town[4], town[5]) }))
      .sort((a, b) => a.nm - b.nm)
      .find(({ nm }) => nm < 15);
    return { body: near ? place(near.town, format) : { error: 'Unable to geocode' } };
  },
};
