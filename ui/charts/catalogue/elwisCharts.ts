/*
 * Turns a table of German waterways into catalogue entries that the program can download and
 * convert. Each row holds only what differs between waterways, and the mapping at the end adds
 * what they share, such as publisher, region, licence and format. The file name does double duty:
 * it completes the address, and its last two numbers become the kilometres in the displayed names.
 * The towns also serve twice, as part of the description and as search words.
 */
import { service } from '../../core/net/services';
import type { ChartCatalogEntry } from './chartEntry';

/**
 * The order matters, because the mapping takes the names by position. A name that is the same in
 * several languages has to be repeated.
 */
type Names = readonly [german: string, english: string, french: string];
/**
 * Begins with English, unlike `Names`, since there is no German text for the stretch.
 */
type Stretch = readonly [english: string, french: string];
/**
 * West, south, east, north, as in the catalogue entry. The type also admits undefined, because
 * bounds are optional there.
 */
type Bounds = ChartCatalogEntry['bounds'];

/**
 * The waterways. `file` contains the date of an edition, and the first and last kilometre. The host replaces the date by that of
 * the newest edition.
 */
const RIVERS: readonly [
  id: string,
  names: Names,
  file: string,
  sizeMb: number,
  stretch: Stretch,
  towns: string,
  bounds: Bounds,
][] = [
  [
    'rhein',
    ['Rhein', 'Rhine', 'Rhin'],
    'WW31_2025-08-19_310_866',
    13,
    ['Gambsheim to the Dutch border', 'De Gambsheim à la frontière néerlandaise'],
    'Karlsruhe, Mainz, Köln, Duisburg',
    [5.9, 48.6, 8.6, 52],
  ],
  [
    'elbe',
    ['Elbe', 'Elbe', 'Elbe'],
    'WW60_2026-02-06_0_619',
    14,
    ['Czech border to Hamburg', 'De la frontière tchèque à Hambourg'],
    'Dresden, Magdeburg, Hamburg',
    [10, 50.8, 14.3, 53.6],
  ],
  [
    'donau',
    ['Donau', 'Danube', 'Danube'],
    'WW33_2026-03-13_2201_2415',
    5,
    ['Austrian border to Kelheim', 'De la frontière autrichienne à Kelheim'],
    'Passau, Regensburg',
    [11.8, 48.5, 13.9, 49.1],
  ],
  [
    'main',
    ['Main', 'Main', 'Main'],
    'WW34_2025-11-18_0_388',
    11,
    ['From the Rhine to Bamberg', 'Du Rhin à Bamberg'],
    'Frankfurt, Würzburg, Schweinfurt',
    [8.2, 49.6, 11, 50.2],
  ],
  [
    'main-donau-kanal',
    ['Main-Donau-Kanal', 'Main-Danube Canal', 'Canal Main-Danube'],
    'WW35_2025-07-22_0_171',
    7,
    ['Bamberg to Kelheim, between Rhine and Danube', 'De Bamberg à Kelheim, entre Rhin et Danube'],
    'Nürnberg',
    [10.8, 48.8, 12, 50],
  ],
  [
    'mosel',
    ['Mosel', 'Moselle', 'Moselle'],
    'WW29_2024-04-04_0_242',
    2,
    ['From the Rhine to the French border', 'Du Rhin à la frontière française'],
    'Koblenz, Trier',
    [6.3, 49.4, 7.7, 50.4],
  ],
  [
    'neckar',
    ['Neckar', 'Neckar', 'Neckar'],
    'WW30_2025-07-25_0_203',
    3,
    ['Mannheim to Plochingen', 'De Mannheim à Plochingen'],
    'Heidelberg, Heilbronn, Stuttgart',
    [8.4, 48.6, 9.5, 49.6],
  ],
  [
    'weser',
    ['Weser', 'Weser', 'Weser'],
    'WW52_2025-03-26_210_367',
    2,
    ['Minden to Bremen', 'De Minden à Brême'],
    'Minden, Nienburg, Bremen',
    [8.7, 52.2, 9.4, 53.2],
  ],
  [
    'saar',
    ['Saar', 'Saar', 'Sarre'],
    'WW32_2025-07-25_0_105',
    2,
    ['From the Moselle to the French border', 'De la Moselle à la frontière française'],
    'Merzig, Saarlouis, Saarbrücken',
    [6.5, 49.1, 7.1, 49.8],
  ],
  [
    'oder',
    ['Oder', 'Oder', 'Oder'],
    'WW135_2025-09-03_542_705',
    2,
    ['Along the Polish border', 'Le long de la frontière polonaise'],
    'Eisenhüttenstadt, Frankfurt (Oder)',
    [14, 52, 14.8, 53.3],
  ],
  [
    'mittellandkanal',
    ['Mittellandkanal', 'Midland Canal', 'Mittellandkanal'],
    'WW41_2021-06-01_0_318',
    2,
    ['From the Dortmund-Ems Canal towards Magdeburg', 'Du canal Dortmund-Ems vers Magdebourg'],
    'Minden, Hannover, Wolfsburg',
    [7.6, 52.1, 11.8, 52.5],
  ],
  [
    'havel-oder',
    ['Havel-Oder-Wasserstraße', 'Havel-Oder Waterway', 'Voie Havel-Oder'],
    'WW120_2025-09-03_0_134',
    3,
    ['Berlin to the Oder', 'De Berlin à l’Oder'],
    'Oranienburg, Eberswalde',
    [13.1, 52.5, 14.5, 53.3],
  ],
  [
    'spree-oder',
    ['Spree-Oder-Wasserstraße', 'Spree-Oder Waterway', 'Voie Spree-Oder'],
    'WW96_2025-09-01_1_129',
    3,
    ['Berlin to the Oder', 'De Berlin à l’Oder'],
    'Fürstenwalde, Eisenhüttenstadt',
    [13.1, 52.1, 14.7, 52.6],
  ],
  [
    'saale',
    ['Saale', 'Saale', 'Saale'],
    'WW66_2025-07-04_5_95',
    2,
    ['From the Elbe to Halle', 'De l’Elbe à Halle'],
    'Calbe, Bernburg, Halle',
    [11.6, 51.4, 12.1, 52],
  ],
  [
    'dortmund-ems',
    ['Dortmund-Ems-Kanal', 'Dortmund-Ems Canal', 'Canal Dortmund-Ems'],
    'WW12_2023-12-20_1_226',
    3,
    ['Dortmund to the Ems', 'De Dortmund à l’Ems'],
    'Münster, Lingen, Meppen',
    [7, 51.5, 7.9, 53.4],
  ],
];

/** Official electronic charts of Germany's inland waterways, from their information service ELWIS. */
export const ELWIS_CHARTS: readonly ChartCatalogEntry[] = RIVERS.map(
  ([id, names, file, sizeMb, [stretchEn, stretchFr], towns, bounds]) => {
    // Reads the kilometres from the end of the file name, as strings: a name that ends in `_0_619`
    // gives "0" and "619". The date in the middle can't match, because its parts are joined by
    // hyphens. A new row must end in two such numbers. Otherwise the fallback only prevents an
    // exception, and the names would show "undefined" as kilometres.
    const [, from, to] = /_(\d+)_(\d+)$/.exec(file) ?? [];
    // The Rhine row ends in `_310_866`, so its English name becomes "Rhine (km 310–866)". The
    // empty defaults are there for the type checker, as `map` returns a plain array; with three
    // names they are never used.
    const [name = '', nameEn = '', nameFr = ''] = names.map((river) => `${river} (km ${from}–${to})`);
    // The file name is appended to the service's address without a separator, so that address must
    // already end with one if it needs it. Tags are put in lower case before the set removes
    // duplicates: the Elbe's three equal names and three towns give four words, and the fixed ones
    // make seven. Towns have to be separated by a comma and one space, or they would stay together
    // as one tag.
    return {
      id: `elwis-${id}`,
      name,
      nameEn,
      nameFr,
      source: 'elwis',
      regionEn: 'Germany Inland',
      regionFr: 'Allemagne intérieur',
      description: `${stretchEn} — ${towns}`,
      descriptionFr: `${stretchFr} — ${towns}`,
      url: service('elwisEnc').url + file,
      sizeMb,
      bounds,
      tags: [...new Set([...names, ...towns.split(', ')].map((word) => word.toLowerCase()))].concat(
        'inland',
        'enc',
        's-57',
      ),
      downloadMode: 'direct',
      license: 'free',
      format: 'enc',
    };
  },
);
