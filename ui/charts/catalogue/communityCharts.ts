/*
 * Expands a compact table of places in Cape Verde into catalogue entries, one for each maker in a
 * row, so that ten rows give 31 charts. The file name, joined from place, zoom range and maker, is
 * the source of the id, the name and the address. A changed spelling in the table therefore
 * changes all three.
 */
import { service } from '../../core/net/services';
import type { ChartCatalogEntry } from './chartEntry';

const CMAP = ['CMap'];
const NAVIONICS = ['Navionics-Marine', 'Navionics-Sonar'];
const CHARTS = [...CMAP, ...NAVIONICS];
/**
 * Spelling and case go into the address unchanged. The row for Praia has its own list, with `BING`
 * in capitals.
 */
const IMAGERY = ['ArcGIS', 'Bing', 'GE'];

/** Bounds of all of Cape Verde, for places whose own bounds are uncertain. */
const ISLANDS = [-25.5, 14.7, -22.6, 17.3] as const;

/** Place and zoom range as in the file names, the makers of the charts or imagery, and the bounds. */
const SETS: readonly [
  place: string,
  zooms: string,
  makers: readonly string[],
  bounds: ChartCatalogEntry['bounds'],
][] = [
  ['Boa-Vista', 'z16-z18', CHARTS, [-23, 15.9, -22.6, 16.3]],
  ['Boa-Vista', 'z17-z18', IMAGERY, [-23, 15.9, -22.6, 16.3]],
  ['Cachaco', 'z16-z18', CHARTS, ISLANDS],
  ['Cachaco', 'z17-z18', IMAGERY, ISLANDS],
  ['Cap-Verde', 'z10-z15', CHARTS, ISLANDS],
  ['Mindelo', 'z16-z18', CHARTS, [-25.15, 16.75, -24.8, 17]],
  ['Mindelo', 'z17-z18', IMAGERY, [-25.15, 16.75, -24.8, 17]],
  ['Praia', 'z16-z18', ['ArcGIS', 'BING', ...CMAP, 'GE', ...NAVIONICS], [-23.6, 14.85, -23.4, 15]],
  ['Santa-Maio', 'z16-z18', CHARTS, ISLANDS],
  ['Sao-Nicolau', 'z16-z18', CMAP, [-24.5, 16.45, -24, 16.7]],
];

/** Chart packs that sailors share. They are archives, which have to be downloaded with a browser and unpacked. */
export const COMMUNITY_CHARTS: readonly ChartCatalogEntry[] = SETS.flatMap(
  ([place, zooms, makers, bounds]) => {
    // Either can be missing. Without a name, the texts and tags leave the collection out; without
    // an address, the entry's `url` is empty too.
    const { name: collection = '', url: base } = service('communityCharts');
    return makers.map((maker): ChartCatalogEntry => {
      // For São Nicolau this is `Sao-Nicolau-z16-z18-CMap`, which gives the name "Sao Nicolau z16
      // z18 CMap".
      const file = `${place}-${zooms}-${maker}`;
      const name = file.replaceAll('-', ' ');
      // Used for the tags only, where `ge` becomes `google-earth`.
      const slug = maker.toLowerCase();
      return {
        id: `cmty-africa-cape-verde-${file.toLowerCase()}`,
        name,
        nameEn: name,
        nameFr: name,
        source: 'community',
        regionEn: 'Cape Verde',
        regionFr: 'Cap-Vert',
        description: collection
          ? `${name} — community MBTiles from the ${collection} collection. Click to open the directory page (extract .zip to get .mbtiles).`
          : `${name} — community MBTiles`,
        descriptionFr: collection
          ? `${name} — MBTiles communautaire de la collection ${collection}. Clic pour ouvrir la page du dossier (extrayez le .zip pour obtenir le .mbtiles).`
          : `${name} — MBTiles communautaire`,
        url: base && `${base}/Africa/Cape-Verde/${file}.mbtiles.zip`,
        bounds,
        tags: [
          place.toLowerCase(),
          'cape-verde',
          'community',
          ...(collection && [collection.toLowerCase()]),
          slug === 'ge' ? 'google-earth' : slug,
        ],
        downloadMode: 'external',
        license: 'free',
      };
    });
  },
);
