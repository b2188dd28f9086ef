/*
 * Turns three tables of published charts into catalogue entries: NOAA's raster regions, the
 * imagery packs of the Chart Locker collection, and the charts of four hydrographic offices. The
 * tables hold only what differs between charts, and the mapping after each table derives ids,
 * descriptions, tags and addresses from it. All three go through `entry`, which looks up the
 * region's names and fills in the common fields. The lists are built once, when the module loads,
 * and the addresses are copied from the configured services at that moment.
 */
import { service } from '../../core/net/services';
import type { ChartCatalogEntry, ChartProviderId } from './chartEntry';

/**
 * West, south, east and north, in degrees. West is less than east in all the tables here, so no
 * chart crosses 180°: the Chatham Islands, for instance, are given as -177.5 to -175.5 and not as
 * 182.5 to 184.5.
 */
type Bounds = readonly [number, number, number, number];
/**
 * A text in both languages. The order matters, because `entry` takes the pairs apart by position,
 * and the compiler can't notice if the two are swapped.
 */
type Names = readonly [english: string, french: string];

/**
 * Region names shared by the three tables. `satisfies` checks that each value is a pair, while the
 * keys stay known to the compiler. With an ordinary type annotation of `Record<string, Names>`,
 * `Region` would become plain `string`, and a misspelt region in a table would only show up when
 * `entry` fails to find its names.
 */
const REGIONS = {
  northeast: ['US Northeast', 'États-Unis Nord-Est'],
  midAtlantic: ['US Mid-Atlantic', 'États-Unis Atlantique Central'],
  southeast: ['US Southeast', 'États-Unis Sud-Est'],
  gulf: ['US Gulf Coast', 'États-Unis Golfe du Mexique'],
  lakes: ['US Great Lakes', 'États-Unis Grands Lacs'],
  northwest: ['US Pacific Northwest', 'États-Unis Pacifique Nord-Ouest'],
  pacific: ['US Pacific', 'États-Unis Pacifique'],
  alaska: ['Alaska', 'Alaska'],
  hawaii: ['Hawaii', 'Hawaï'],
  caribbean: ['Caribbean', 'Caraïbes'],
  centralAmerica: ['Mexico & Central Am.', 'Mexique & Am. Centrale'],
  southPacific: ['South Pacific', 'Pacifique Sud'],
  europe: ['NW Europe', 'Europe du Nord-Ouest'],
  mediterranean: ['Mediterranean', 'Méditerranée'],
  indian: ['Indian Ocean', 'Océan Indien'],
  australia: ['Australia', 'Australie'],
} as const satisfies Record<string, Names>;
/**
 * The tables refer to a region by its key, so a name is written once, and its English and French
 * forms can't get mixed up between charts.
 */
type Region = keyof typeof REGIONS;

/**
 * Creates an entry from the parts that all three tables have. The address, download mode and tags
 * are required in `more`, because they depend on the publisher; size, license and format may be
 * added there if they are known. `source` is what `chartsOf` filters by, so it has to be the
 * publisher's own id. Ids aren't checked here: the callers keep them unique with a prefix for each
 * publisher, such as "cl-" or "noaa-region-".
 */
function entry(
  source: ChartProviderId,
  id: string,
  [nameEn, nameFr]: Names,
  region: Region,
  [description, descriptionFr]: Names,
  bounds: Bounds,
  more: Pick<ChartCatalogEntry, 'url' | 'downloadMode' | 'tags'> & Partial<ChartCatalogEntry>,
): ChartCatalogEntry {
  const [regionEn, regionFr] = REGIONS[region];
  // `name` repeats the English name, and sorting by name uses it. `more` is spread last, so a
  // field given there would replace one set above it. A key that is present but undefined would do
  // so as well, which is why callers leave out an unknown size instead of passing it as undefined.
  return {
    id,
    name: nameEn,
    nameEn,
    nameFr,
    source,
    regionEn,
    regionFr,
    description,
    descriptionFr,
    bounds,
    ...more,
  };
}

/** The regions of NOAA's charts, in the order of their numbers, from 1. */
const NOAA_REGIONS: readonly [
  nameEn: string,
  nameFr: string,
  region: Region,
  places: string,
  bounds: Bounds,
  sizeMb: number,
][] = [
  [
    'Eastport, ME to Cape Cod, MA',
    'Eastport, ME à Cape Cod, MA',
    'northeast',
    'Maine to Cape Cod',
    [-71.5, 41, -66.5, 45.5],
    120,
  ],
  [
    'Cape Cod, MA to Sandy Hook, NJ',
    'Cape Cod, MA à Sandy Hook, NJ',
    'northeast',
    'Cape Cod to New York',
    [-74.5, 40, -69.5, 42.5],
    150,
  ],
  [
    'Sandy Hook, NJ to Cape Henry, VA',
    'Sandy Hook, NJ à Cape Henry, VA',
    'midAtlantic',
    'New Jersey to Virginia',
    [-76.5, 36.5, -73, 41],
    130,
  ],
  [
    'Cape Henry, VA to Cape Fear, NC',
    'Cape Henry, VA à Cape Fear, NC',
    'southeast',
    'Virginia to North Carolina',
    [-78.5, 33.5, -75, 37.5],
    100,
  ],
  [
    'Cape Fear, NC to Key West, FL',
    'Cape Fear, NC à Key West, FL',
    'southeast',
    'North Carolina to Florida',
    [-82, 24, -77.5, 34.5],
    200,
  ],
  [
    'Gulf of Mexico — Florida to Texas',
    'Golfe du Mexique — Floride au Texas',
    'gulf',
    'Florida to Texas',
    [-98, 25, -80.5, 31],
    250,
  ],
  ['Great Lakes — All', 'Grands Lacs — tous', 'lakes', 'Great Lakes', [-92.5, 41, -76, 49.5], 180],
  [
    'Pacific Coast — Washington & Oregon',
    'Côte pacifique — Washington et Oregon',
    'northwest',
    'Washington and Oregon',
    [-126, 42, -122, 49.5],
    160,
  ],
  [
    'Pacific Coast — California',
    'Côte pacifique — Californie',
    'pacific',
    'California',
    [-125, 32, -117, 42.5],
    190,
  ],
  ['Alaska — Southeast', 'Alaska — Sud-Est', 'alaska', 'Southeast Alaska', [-140, 54, -130, 60.5], 140],
  ['Hawaii', 'Hawaï', 'hawaii', 'Hawaii', [-162, 18.5, -154, 23], 80],
  [
    'US Virgin Islands & Puerto Rico',
    'Îles Vierges américaines et Porto Rico',
    'caribbean',
    'Virgin Islands and Puerto Rico',
    [-67.5, 17.5, -64, 18.8],
    60,
  ],
];

/** NOAA's raster charts in twelve regions. If no address of the files is configured, they link to the publisher's page. */
export const NOAA_MBTILES_CHARTS: readonly ChartCatalogEntry[] = NOAA_REGIONS.map(
  ([nameEn, nameFr, region, places, bounds, sizeMb], i) => {
    // The number comes from the row's position: the first row has index 0 and becomes "01", Hawaii
    // has index 10 and becomes "11". It is part of both the id and the file name, so inserting or
    // moving a row would give the rows after it other ids and other files.
    const number = String(i + 1).padStart(2, '0');
    // Both the address and the download mode depend on `base`, and they have to agree. With a
    // base, the first region's address ends in "/50000_1/MBTILES_01.mbtiles" and the mode is
    // "direct"; without one, the address is a web page, which mustn't be downloaded as if it were
    // a chart.
    const base = service('noaaRasterPacks').url;
    // The tags come from the English places, divided at "to" and "and": "Maine to Cape Cod" gives
    // "maine" and "cape cod", and "Virgin Islands and Puerto Rico" gives "virgin islands" and
    // "puerto rico". The group in the pattern is non-capturing, because `split` would otherwise
    // add the separating words to the tags. The places have no translation here, so the French
    // description is made from the French name instead.
    return entry(
      'noaa',
      `noaa-region-${number}`,
      [nameEn, nameFr],
      region,
      [`${places} nautical charts`, `Cartes nautiques : ${nameFr}`],
      bounds,
      {
        url: base ? `${base}/50000_1/MBTILES_${number}.mbtiles` : service('noaaCharts').url,
        downloadMode: base ? 'direct' : 'external',
        sizeMb,
        tags: [...places.toLowerCase().split(/ (?:to|and) /), 'noaa'],
      },
    );
  },
);

/** French names of places, where they differ from the English ones. */
const IN_FRENCH: Readonly<Record<string, string>> = {
  'Aegean Sea': 'mer Égée',
  Balearics: 'Baléares',
  'Bass Strait': 'détroit de Bass',
  'Bay of Islands': 'baie des Îles',
  'Belize to Panama': 'du Belize au Panama',
  'Caribbean Sea': 'mer des Caraïbes',
  'Caribbean coast': 'côte caraïbe',
  'Channel Islands': 'îles Anglo-Normandes',
  Corsica: 'Corse',
  Cyprus: 'Chypre',
  'Dover Strait': 'pas de Calais',
  'Great Barrier Reef': 'Grande Barrière de corail',
  Grenada: 'Grenade',
  'Guatemala to Panama': 'du Guatemala au Panama',
  Hamburg: 'Hambourg',
  Havana: 'La Havane',
  Hebrides: 'Hébrides',
  'Ionian Sea': 'mer Ionienne',
  'Kangaroo Island': 'île Kangourou',
  'Lesser Antilles': 'Petites Antilles',
  Mexico: 'Mexique',
  'Pacific coast': 'côte pacifique',
  'Saint Lucia': 'Sainte-Lucie',
  'Saint Martin': 'Saint-Martin',
  Sardinia: 'Sardaigne',
  'Sea of Cortez': 'mer de Cortez',
  'Stewart Island': 'île Stewart',
  Thames: 'Tamise',
  'Virgin Islands': 'îles Vierges',
};

/**
 * Translates a list of places one by one: "Havana, Varadero, Cayo Coco" becomes "La Havane,
 * Varadero, Cayo Coco", as the last two aren't in the table and stay as they are. A place must
 * match a key exactly, including its capitals, and places must be separated by a comma and one
 * space. "Guatemala to Panama" counts as a single place and has a key of its own.
 */
const inFrench = (places: string) =>
  places
    .split(', ')
    .map((place) => IN_FRENCH[place] ?? place)
    .join(', ');

/**
 * The keys end up in the ids and tags of the packs, the values in their names and descriptions. A
 * label can be changed freely, but changing a key also changes the ids of the packs of that kind.
 */
const IMAGERY = {
  arcgis: 'ArcGIS',
  bingsat: 'BingSat',
  googlesat: 'GoogleSat',
  navionics: 'Navionics',
  cmapx: 'CMapX',
} as const;
/**
 * Derived from the keys, so a kind can't be listed for an area unless it has a label here.
 */
type Imagery = keyof typeof IMAGERY;
/** The kinds that most areas have. */
const USUAL: readonly Imagery[] = ['arcgis', 'bingsat', 'googlesat', 'navionics'];

/** Areas of the Chart Locker collection. Each has one pack for each kind in `imagery`, or a single one if that is empty. */
const CHART_LOCKER_AREAS: readonly [
  id: string,
  nameEn: string,
  nameFr: string,
  region: Region,
  places: string,
  bounds: Bounds,
  imagery: readonly Imagery[],
][] = [
  [
    'caribbean-overview',
    'Caribbean Overview',
    'Vue d’ensemble des Caraïbes',
    'caribbean',
    'Caribbean Sea',
    [-90, 8, -58, 28],
    [],
  ],
  [
    'bahamas-n',
    'Bahamas North',
    'Bahamas Nord',
    'caribbean',
    'Abacos, Grand Bahama, Nassau',
    [-80, 24, -74, 28],
    USUAL,
  ],
  [
    'bahamas-e',
    'Bahamas East',
    'Bahamas Est',
    'caribbean',
    'Long Island, Crooked Island, Mayaguana',
    [-76, 20.5, -72, 25],
    USUAL,
  ],
  [
    'bahamas-w',
    'Bahamas West',
    'Bahamas Ouest',
    'caribbean',
    'Andros, Bimini, Exumas',
    [-80, 22, -75, 26],
    USUAL,
  ],
  ['abcs', 'ABC Islands', 'Îles ABC', 'caribbean', 'Aruba, Bonaire, Curaçao', [-70.3, 11.9, -68, 12.8], []],
  [
    'cuba-n',
    'Cuba North',
    'Cuba Nord',
    'caribbean',
    'Havana, Varadero, Cayo Coco',
    [-85, 20, -74, 24],
    ['arcgis', 'bingsat', 'navionics'],
  ],
  [
    'cuba-s',
    'Cuba South',
    'Cuba Sud',
    'caribbean',
    'Cienfuegos, Jardines de la Reina, Santiago',
    [-85, 19.5, -74, 22.7],
    ['arcgis', 'bingsat', 'navionics'],
  ],
  [
    'dominican',
    'Dominican Republic',
    'République dominicaine',
    'caribbean',
    'Samaná, Santo Domingo, Luperón',
    [-72, 17.4, -68.2, 20],
    USUAL,
  ],
  [
    'jamaica-cayman',
    'Jamaica & Cayman Islands',
    'Jamaïque et îles Caïmans',
    'caribbean',
    'Montego Bay, Kingston, Grand Cayman',
    [-81.6, 17.5, -76, 20],
    [],
  ],
  [
    'leewards',
    'Leeward Islands',
    'Îles Sous-le-Vent',
    'caribbean',
    'Saint Martin, Antigua, Guadeloupe',
    [-65.2, 15.7, -60.9, 18.8],
    USUAL,
  ],
  [
    'windwards',
    'Windward Islands',
    'Îles du Vent',
    'caribbean',
    'Martinique, Saint Lucia, Grenada',
    [-62, 11.9, -59.3, 15.7],
    USUAL,
  ],
  [
    'puerto-rico',
    'Puerto Rico',
    'Porto Rico',
    'caribbean',
    'San Juan, Culebra, Vieques',
    [-68, 17.8, -65.1, 18.6],
    [],
  ],
  [
    'turks',
    'Turks & Caicos',
    'Îles Turques-et-Caïques',
    'caribbean',
    'Providenciales, Grand Turk',
    [-72.6, 21, -71, 22.1],
    USUAL,
  ],
  [
    'carib-south',
    'Caribbean South',
    'Caraïbes Sud',
    'caribbean',
    'Trinidad, Venezuela, Los Roques',
    [-72, 10, -60.4, 13],
    USUAL,
  ],
  [
    'mexico-overview',
    'Mexico Overview',
    'Vue d’ensemble du Mexique',
    'centralAmerica',
    'Mexico',
    [-118, 14, -86, 33],
    [],
  ],
  [
    'centam-w',
    'Central America West',
    'Amérique centrale Ouest',
    'centralAmerica',
    'Guatemala to Panama, Pacific coast',
    [-93, 7, -77, 15],
    USUAL,
  ],
  [
    'centam-e',
    'Central America East',
    'Amérique centrale Est',
    'centralAmerica',
    'Belize to Panama, Caribbean coast',
    [-89, 8.5, -77, 19],
    [...USUAL, 'cmapx'],
  ],
  [
    'mex-baja',
    'Mexico — Baja California',
    'Mexique — Basse-Californie',
    'centralAmerica',
    'Ensenada, La Paz, Sea of Cortez',
    [-118, 22, -108, 33],
    ['arcgis', 'bingsat', 'googlesat'],
  ],
];

/** Packs of satellite imagery and charts for cruising grounds, to be downloaded from the collection's page. */
export const CHART_LOCKER_CHARTS: readonly ChartCatalogEntry[] = CHART_LOCKER_AREAS.flatMap(
  ([id, nameEn, nameFr, region, places, bounds, imagery]) => {
    // Makes the entry for one kind of imagery, or for the area as a whole if `kind` is null. For
    // "bahamas-n" and "arcgis", the id is "cl-bahamas-n-arcgis", the name "Bahamas North — ArcGIS"
    // and the last tag "arcgis". For "abcs" and null, the id is "cl-abcs", the name has no suffix
    // and the last tag is "overview". Packs of the same area share their bounds and the address of
    // the collection's page. Where the condition for the size is false, the spread adds nothing,
    // so the size stays absent.
    const pack = (kind: Imagery | null) =>
      entry(
        'chartlocker',
        `cl-${id}${kind ? `-${kind}` : ''}`,
        kind ? [`${nameEn} — ${IMAGERY[kind]}`, `${nameFr} — ${IMAGERY[kind]}`] : [nameEn, nameFr],
        region,
        kind
          ? [`${places} (${IMAGERY[kind]})`, `${inFrench(places)} (${IMAGERY[kind]})`]
          : [places, inFrench(places)],
        bounds,
        {
          url: service('chartLocker').url,
          downloadMode: 'external',
          tags: [...places.toLowerCase().split(', '), kind ?? 'overview'],
          ...(id === 'bahamas-n' && kind === 'arcgis' && { sizeMb: 3380 }), // the only pack of known size
        },
      );
    // Both cases return an array, which `flatMap` joins into one flat list. An empty `imagery` has
    // to be handled separately, since mapping it would give no entry at all and the area would
    // vanish from the catalogue. "cuba-n" yields three packs, "centam-e" five and "puerto-rico"
    // one.
    return imagery.length > 0 ? imagery.map(pack) : [pack(null)];
  },
);

/**
 * These codes do three jobs: they are the keys of `OFFICES`, the `source` of the entries and the
 * prefix of their ids. The prefix is needed because two offices can use the same area id, as with
 * "ukho-north-sea" and "bsh-north-sea".
 */
type Office = 'linz' | 'ukho' | 'ahs' | 'bsh';
/** The hydrographic offices. `region` is where most of their charts are. */
const OFFICES = {
  linz: { service: 'linzCharts', region: 'southPacific', license: 'free', format: 'bsb' },
  ukho: { service: 'ukhoCharts', region: 'europe', license: 'paid', format: 'bsb' },
  ahs: { service: 'ahsCharts', region: 'australia', license: 'paid', format: 'enc' },
  bsh: { service: 'bshCharts', region: 'europe', license: 'paid', format: 'enc' },
} as const;

/** The offices' charts by area. `region` is only given where it differs from the office's own. */
const OFFICE_AREAS: readonly [
  office: Office,
  id: string,
  nameEn: string,
  nameFr: string,
  places: string,
  bounds: Bounds,
  sizeMb?: number | undefined,
  region?: Region,
][] = [
  [
    'linz',
    'nz-north',
    'New Zealand — North Island',
    'Nouvelle-Zélande — île du Nord',
    'Auckland, Bay of Islands, Wellington',
    [172, -42, 179, -34],
    450,
  ],
  [
    'linz',
    'nz-south',
    'New Zealand — South Island',
    'Nouvelle-Zélande — île du Sud',
    'Marlborough Sounds, Fiordland, Stewart Island',
    [166, -48, 175, -40],
    380,
  ],
  [
    'linz',
    'chatham',
    'Chatham Islands',
    'Îles Chatham',
    'Chatham, Pitt Island',
    [-177.5, -44.5, -175.5, -43],
    25,
  ],
  ['linz', 'cook-islands', 'Cook Islands', 'Îles Cook', 'Rarotonga, Aitutaki', [-166, -22.5, -157, -8.5], 40],
  [
    'linz',
    'tokelau-niue',
    'Tokelau & Niue',
    'Tokelau et Niue',
    'Tokelau, Niue',
    [-173, -19.5, -169.5, -8],
    15,
  ],
  ['linz', 'kermadec', 'Kermadec Islands', 'Îles Kermadec', 'Raoul Island', [-179, -32, -177, -29], 10],
  [
    'ukho',
    'english-channel',
    'English Channel',
    'Manche',
    'Dover Strait, Channel Islands, Solent, Portland',
    [-6, 48, 2, 52],
  ],
  ['ukho', 'north-sea', 'North Sea', 'Mer du Nord', 'Thames, Humber, Forth', [-4, 51, 9, 61]],
  [
    'ukho',
    'scotland-west',
    'Scotland West Coast',
    'Écosse, côte ouest',
    'Clyde, Hebrides, Skye',
    [-9, 54.5, -4, 59],
  ],
  ['ukho', 'ireland', 'Ireland', 'Irlande', 'Cork, Dublin, Galway', [-11, 51, -5, 56]],
  ['ukho', 'biscay', 'Bay of Biscay', 'Golfe de Gascogne', 'Brest, La Rochelle, Bilbao', [-10, 43, -1, 49]],
  [
    'ukho',
    'med-west',
    'Western Mediterranean',
    'Méditerranée occidentale',
    'Gibraltar, Balearics, Corsica, Sardinia',
    [-6, 35, 12, 44.5],
    undefined,
    'mediterranean',
  ],
  [
    'ukho',
    'med-east',
    'Eastern Mediterranean',
    'Méditerranée orientale',
    'Ionian Sea, Aegean Sea, Cyprus',
    [12, 30, 36.5, 46],
    undefined,
    'mediterranean',
  ],
  [
    'ukho',
    'caribbean',
    'Caribbean',
    'Caraïbes',
    'Lesser Antilles, Virgin Islands',
    [-90, 8, -58, 28],
    undefined,
    'caribbean',
  ],
  ['ukho', 'red-sea', 'Red Sea', 'Mer Rouge', 'Suez, Bab el Mandeb', [32, 12, 44, 30], undefined, 'indian'],
  [
    'ahs',
    'sydney',
    'Sydney & New South Wales',
    'Sydney et Nouvelle-Galles du Sud',
    'Sydney, Port Stephens, Jervis Bay',
    [150, -37.5, 154, -28],
  ],
  [
    'ahs',
    'queensland',
    'Queensland',
    'Queensland',
    'Brisbane, Whitsundays, Great Barrier Reef',
    [142, -28.5, 155, -9],
  ],
  [
    'ahs',
    'victoria-tasmania',
    'Victoria & Tasmania',
    'Victoria et Tasmanie',
    'Melbourne, Bass Strait, Hobart',
    [141, -44, 150, -37.5],
  ],
  [
    'ahs',
    'west-australia',
    'Western Australia',
    'Australie-Occidentale',
    'Fremantle, Shark Bay, Broome',
    [112, -36, 129, -13],
  ],
  [
    'ahs',
    'south-australia',
    'South Australia',
    'Australie-Méridionale',
    'Adelaide, Kangaroo Island, Port Lincoln',
    [129, -38.5, 141, -31.5],
  ],
  [
    'bsh',
    'north-sea',
    'German North Sea',
    'Mer du Nord allemande',
    'Borkum, Helgoland, Sylt',
    [6, 53.3, 9, 55.2],
  ],
  [
    'bsh',
    'baltic-west',
    'Western Baltic Sea',
    'Baltique occidentale',
    'Flensburg, Kiel, Fehmarn',
    [9.4, 53.9, 12, 55],
  ],
  [
    'bsh',
    'baltic-east',
    'Eastern German Baltic Sea',
    'Baltique allemande orientale',
    'Rostock, Rügen, Stralsund',
    [12, 53.7, 14.5, 55],
  ],
  [
    'bsh',
    'elbe-weser',
    'Elbe & Weser',
    'Elbe et Weser',
    'Cuxhaven, Hamburg, Bremerhaven',
    [8, 53, 10.2, 54.1],
  ],
];

/** Charts of the hydrographic offices, available on their own pages. */
export const OFFICES_CHARTS: readonly ChartCatalogEntry[] = OFFICE_AREAS.map(
  ([office, id, nameEn, nameFr, places, bounds, sizeMb, region]) => {
    // `service` is renamed to `page` here, because a local variable of that name would hide the
    // imported function that is called below. The office's region is renamed too, to keep it apart
    // from the area's own.
    const { service: page, region: officeRegion, license, format } = OFFICES[office];
    // An area's own region wins over the office's: "med-west" is listed under the Mediterranean,
    // while "english-channel" gives none and falls under `europe`. The license and format are
    // those of the office, the same for all its areas. Tags are the English places in lower case;
    // the French ones can still be found by searching, through the French description. An unknown
    // size adds no key, so sorting by size treats it as 0.
    return entry(
      office,
      `${office}-${id}`,
      [nameEn, nameFr],
      region ?? officeRegion,
      [places, inFrench(places)],
      bounds,
      {
        url: service(page).url,
        downloadMode: 'external',
        license,
        format,
        tags: places.toLowerCase().split(', '),
        ...(sizeMb && { sizeMb }),
      },
    );
  },
);
