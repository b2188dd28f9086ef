import { isLand } from '../coast';
import { palettePng } from '../png';
import type { StandIn } from '../standin';

// Stand-ins for the sources of the species atlas and the fishing analysis.

/** Depths: 98 m within about a degree of land, 3500 m beyond. */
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

/** Ids of fish that are only found in the Atlantic. */
const ATLANTIC = ['127029', '127023', '126975', '127013'];

/** The bounding box in a request. */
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

/** Real species with fictitious numbers of records. Bacteria come first, as in the service when a request isn't limited to animals. */
const CHECKLIST = [
  { scientificName: 'Bacteria', taxonID: 6, taxonRank: 'Kingdom', records: 99_000 },
  { scientificName: 'Scombridae', taxonID: 125559, taxonRank: 'Family', class: 'Teleostei', records: 9000 },
  {
    scientificName: 'Calanus finmarchicus',
    taxonID: 104464,
    class: 'Copepoda',
    phylum: 'Arthropoda',
    records: 8000,
  },
  { scientificName: 'Delphinus delphis', taxonID: 137094, class: 'Mammalia', records: 4200 },
  { scientificName: 'Scomber scombrus', taxonID: 127023, class: 'Teleostei', records: 3100 },
  { scientificName: 'Dicentrarchus labrax', taxonID: 126975, class: 'Teleostei', records: 1400 },
  { scientificName: 'Dermochelys coriacea', taxonID: 137209, class: 'Reptilia', records: 90 },
  { scientificName: 'Octopus vulgaris', taxonID: 140605, class: 'Cephalopoda', records: 60 },
  { scientificName: 'Homarus gammarus', taxonID: 107253, class: 'Malacostraca', records: 30 },
];

/** Records of species, from the database OBIS. */
export const obis: StandIn = {
  answer({ path, query }) {
    if (path.endsWith('/checklist')) {
      const results = CHECKLIST.filter(({ taxonID }) => taxonID !== 6 || !query.has('taxonid'));
      return {
        body: {
          total: results.length,
          results: results.map((entry) => ({ taxonRank: 'Species', ...entry })),
        },
      };
    }
    const { south, north, west, east } = corners(query);
    const isAtlantic = west < 40 && east > -80 && north > 0;
    const isThere = isAtlantic || !ATLANTIC.includes(query.get('taxonid') ?? '');
    const records = Array.from({ length: Math.min(12, Number(query.get('size') ?? 10)) }, (_, i) => ({
      aphiaID: Number(query.get('taxonid')),
      eventDate: `2019-0${(i % 9) + 1}-14`,
      depth: 10 * i,
      decimalLatitude: south + ((i + 0.5) / 12) * (north - south),
      decimalLongitude: west + (((5 * i) % 12) / 12) * (east - west),
    }));
    return { body: { total: isThere ? records.length : 0, results: isThere ? records : [] } };
  },
};

const NAMES: Readonly<Record<string, readonly [eng: string, fra: string]>> = {
  137094: ['common dolphin', 'dauphin commun'],
  127023: ['Atlantic mackerel', 'maquereau commun'],
  126975: ['European seabass', 'bar européen'],
};

/** Common names. Most species have none: the response is then empty, with status 204. */
export const worms: StandIn = {
  answer({ path }) {
    const names = NAMES[path.split('/').at(-1) ?? ''];
    if (!names) return { status: 204, body: '' };
    return { body: names.map((vernacular, i) => ({ vernacular, language_code: ['eng', 'fra'][i] })) };
  },
};

/** A striped picture in place of photos. */
function stripes(): string {
  const pixels = Uint8Array.from({ length: 64 * 64 }, (_, i) => (i >> 3) & 1);
  const colours: [number, number, number][] = [
    [40, 90, 140],
    [150, 190, 210],
  ];
  return `data:image/png;base64,${Buffer.from(palettePng(64, 64, pixels, colours, [255, 255])).toString('base64')}`;
}

/** Photos of a species. The second has no licence, so the program must not show it. */
export const iNaturalist: StandIn = {
  answer() {
    const url = stripes();
    const photos = [
      { url, attribution: '(c) Stand-in, some rights reserved', license_code: 'cc-by' },
      { url, attribution: '(c) Stand-in, all rights reserved', license_code: null },
    ];
    return { body: { total_results: 1, results: [{ uri: 'https://example.test/1', photos }] } };
  },
};
