import { service } from '../../core/net/services';
import type { ChartCatalogEntry } from './chartEntry';

/**
 * [end of the id, river, in English, in French, first and last kilometre, file, megabytes]. A file's name holds the date
 * of its edition; the host looks up the newest one.
 */
const RIVERS = [
  ['rhein', 'Rhein', 'Rhine', 'Rhin', 310, 866, 'WW31_2025-08-19_310_866', 13],
  ['elbe', 'Elbe', 'Elbe', 'Elbe', 0, 619, 'WW60_2026-02-06_0_619', 14],
  ['donau', 'Donau', 'Danube', 'Danube', 2201, 2415, 'WW33_2026-03-13_2201_2415', 5],
  ['main', 'Main', 'Main', 'Main', 0, 388, 'WW34_2025-11-18_0_388', 11],
  [
    'main-donau-kanal',
    'Main-Donau-Kanal',
    'Main-Danube Canal',
    'Canal Main-Danube',
    0,
    171,
    'WW35_2025-07-22_0_171',
    7,
  ],
  ['mosel', 'Mosel', 'Moselle', 'Moselle', 0, 242, 'WW29_2024-04-04_0_242', 2],
  ['neckar', 'Neckar', 'Neckar', 'Neckar', 0, 203, 'WW30_2025-07-25_0_203', 3],
  ['weser', 'Weser', 'Weser', 'Weser', 210, 367, 'WW52_2025-03-26_210_367', 2],
  ['saar', 'Saar', 'Saar', 'Sarre', 0, 105, 'WW32_2025-07-25_0_105', 2],
  ['oder', 'Oder', 'Oder', 'Oder', 542, 705, 'WW135_2025-09-03_542_705', 2],
  [
    'mittellandkanal',
    'Mittellandkanal',
    'Midland Canal',
    'Mittellandkanal',
    0,
    318,
    'WW41_2021-06-01_0_318',
    2,
  ],
  [
    'havel-oder',
    'Havel-Oder-Wasserstraße',
    'Havel-Oder Waterway',
    'Voie Havel-Oder',
    0,
    134,
    'WW120_2025-09-03_0_134',
    3,
  ],
  [
    'spree-oder',
    'Spree-Oder-Wasserstraße',
    'Spree-Oder Waterway',
    'Voie Spree-Oder',
    1,
    129,
    'WW96_2025-09-01_1_129',
    3,
  ],
  ['saale', 'Saale', 'Saale', 'Saale', 5, 95, 'WW66_2025-07-04_5_95', 2],
  [
    'dortmund-ems',
    'Dortmund-Ems-Kanal',
    'Dortmund-Ems Canal',
    'Canal Dortmund-Ems',
    1,
    226,
    'WW12_2023-12-20_1_226',
    3,
  ],
] as const;

/** Official charts of Germany's inland waterways. */
export const ELWIS_CHARTS: readonly ChartCatalogEntry[] = RIVERS.map(
  ([id, german, english, french, from, to, file, sizeMb]) => {
    const stretch = ` (km ${from}–${to})`;
    return {
      id: `elwis-${id}`,
      name: german + stretch,
      nameEn: english + stretch,
      nameFr: french + stretch,
      source: 'elwis',
      regionEn: 'Germany Inland',
      regionFr: 'Allemagne intérieur',
      description: 'Inland ENC of the German waterways administration',
      descriptionFr: 'ENC fluviale de l’administration allemande des voies navigables',
      url: service('elwisEnc').url + file,
      sizeMb,
      tags: [
        ...new Set([german, english, french].map((name) => name.toLowerCase())),
        'inland',
        'enc',
        's-57',
      ],
      downloadMode: 'direct',
      license: 'free',
      format: 'enc',
    };
  },
);
