/*
 * Builds the catalogue entries of NOAA's electronic charts from compact tables. Each row of
 * `PACKS` is joined with its box in `BOUNDS` by the pack's id, and `chart` turns the result into a
 * full entry; two single cells follow, written out by hand. The addresses are put together once,
 * while the module loads, so a later change to the configured service wouldn't reach the finished
 * list. The packs get the download mode "external" and the two cells "direct".
 */
import { service } from '../../core/net/services';
import type { ChartCatalogEntry } from './chartEntry';

/**
 * Region names as pairs, English first and French second. `as const` keeps them as tuples of two,
 * which `chart` requires; as plain arrays of strings they would no longer fit its parameters.
 * Several packs share a pair: California and Hawaii are both listed under `pacific`.
 */
const US = {
  northeast: ['US Northeast', 'États-Unis Nord-Est'],
  midAtlantic: ['US Mid-Atlantic', 'États-Unis Atlantique Central'],
  southeast: ['US Southeast', 'États-Unis Sud-Est'],
  gulf: ['US Gulf Coast', 'États-Unis Golfe'],
  northwest: ['US Pacific NW', 'États-Unis Pacifique NW'],
  pacific: ['US Pacific', 'États-Unis Pacifique'],
  alaska: ['US Alaska', 'États-Unis Alaska'],
  all: ['United States', 'États-Unis'],
} as const;

/** The packs of whole states: [id, English name, French name, region, megabytes, search words, file if it isn't `ID_ENCs`]. */
const PACKS = [
  ['all', 'All US ENCs', 'Toutes les ENC des États-Unis', US.all, 752, 'usa coast', 'All_ENCs'],
  ['ca', 'California ENCs', 'ENC de Californie', US.pacific, 45, 'san francisco los angeles san diego'],
  ['fl', 'Florida ENCs', 'ENC de Floride', US.southeast, 60, 'miami key west tampa jacksonville'],
  ['wa', 'Washington ENCs', 'ENC de l’État de Washington', US.northwest, 35, 'seattle puget sound san juan'],
  ['ma', 'Massachusetts ENCs', 'ENC du Massachusetts', US.northeast, 25, 'boston cape cod nantucket'],
  ['ak', 'Alaska ENCs', 'ENC d’Alaska', US.alaska, 90, 'juneau anchorage aleutians'],
  ['hi', 'Hawaii ENCs', 'ENC d’Hawaï', US.pacific, 15, 'honolulu maui oahu'],
  ['ny', 'New York ENCs', 'ENC de New York', US.northeast, 30, 'long island hudson'],
  ['md', 'Maryland ENCs', 'ENC du Maryland', US.midAtlantic, 20, 'chesapeake annapolis baltimore'],
  ['tx', 'Texas ENCs', 'ENC du Texas', US.gulf, 25, 'galveston houston corpus christi'],
  ['la', 'Louisiana ENCs', 'ENC de Louisiane', US.gulf, 30, 'new orleans mississippi'],
  ['me', 'Maine ENCs', 'ENC du Maine', US.northeast, 20, 'portland penobscot bar harbor'],
] as const;

/** Approximate bounds of the packs, by their ids. */
const BOUNDS = {
  all: [-180, 17, -64, 72],
  ca: [-125, 32, -117, 42],
  fl: [-88, 24, -79.5, 31],
  wa: [-125, 45.5, -122, 49],
  ma: [-71.5, 41, -69.5, 43],
  ak: [-180, 51, -130, 72],
  hi: [-161, 18.5, -154, 23],
  ny: [-80, 40.4, -71.5, 45],
  md: [-77.5, 37.8, -75, 39.7],
  tx: [-97.7, 25.8, -93.5, 30],
  la: [-94, 28.8, -88.7, 30.7],
  me: [-71, 43, -66.5, 45.5],
} as const;

/**
 * Makes one entry, with `file` as the archive's name without its extension. The id and the file
 * are separate because they can differ: the pack "ca" has no seventh value, so its file defaults
 * to "CA_ENCs" and its id becomes "noaa-enc-ca", while "all" names its file itself, since the
 * default would be "ALL_ENCs". The cell "us5ny65m" likewise keeps its id although its address
 * leads to another file.
 */
const chart = (
  id: string,
  file: string,
  [nameEn, nameFr]: readonly [string, string],
  [regionEn, regionFr]: readonly [string, string],
  [description, descriptionFr]: readonly [string, string],
  more: Pick<ChartCatalogEntry, 'sizeMb' | 'downloadMode' | 'tags' | 'bounds'>,
): ChartCatalogEntry => ({
  id: `noaa-enc-${id}`,
  name: nameEn,
  nameEn,
  nameFr,
  source: 'noaa-enc',
  regionEn,
  regionFr,
  description,
  descriptionFr,
  url: `${service('noaaEnc').url}/${file}.zip`,
  license: 'free',
  format: 'enc',
  ...more,
});

/** Official electronic charts of the United States. The large packs are left to the browser's download manager. */
export const NOAA_ENC_CHARTS: readonly ChartCatalogEntry[] = [
  ...PACKS.map(([id, nameEn, nameFr, region, sizeMb, places, file = `${id.toUpperCase()}_ENCs`]) =>
    chart(
      id,
      file,
      [nameEn, nameFr],
      region,
      [
        'Download the archive, then add it under "Cells of your own"',
        'Téléchargez l’archive, puis ajoutez-la sous « Vos propres cellules »',
      ],
      { sizeMb, bounds: BOUNDS[id], downloadMode: 'external', tags: [...places.split(' '), 'enc', 's-57'] },
    ),
  ),
  chart(
    'us5ca13m',
    'US5CA13M',
    ['San Francisco Bay — Candlestick to Angel Island', 'Baie de San Francisco — Candlestick à Angel Island'],
    US.pacific,
    [
      'Central SF Bay, Alcatraz, Golden Gate approaches',
      'Centre de la baie de San Francisco, Alcatraz, approches du Golden Gate',
    ],
    {
      sizeMb: 1,
      bounds: [-122.45, 37.7, -122.35, 37.85],
      downloadMode: 'direct',
      tags: ['san francisco', 'golden gate', 'alcatraz', 'enc', 's-57'],
    },
  ),
  chart(
    'us5ny65m',
    'US5NY1CE', // replaces the cell US5NY65M, whose harbour NOAA has divided into new cells
    ['New York Harbor — Upper Bay', 'Port de New York — Upper Bay'],
    US.northeast,
    ['New York Harbor', 'Port de New York'],
    {
      sizeMb: 1,
      bounds: [-74.1, 40.6, -73.95, 40.75],
      downloadMode: 'direct',
      tags: ['new york', 'manhattan', 'enc', 's-57'],
    },
  ),
];
