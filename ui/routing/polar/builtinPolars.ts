import { type BoatSpecs, type Polar, speedsKey } from './polar';

const TWS = [6, 8, 10, 12, 14, 16, 20, 25, 30];
const TWA = [0, 30, 45, 60, 75, 90, 110, 130, 150, 165, 180];

function polar(name: string, table: string, boatSpecs?: BoatSpecs): Polar {
  const speeds = table
    .trim()
    .split('\n')
    .map((row) => row.trim().split(/\s+/).map(Number));
  return { name, tws: [...TWS], twa: [...TWA], speeds, ...(boatSpecs && { boatSpecs }) };
}

/**
 * Typical boats. Earlier versions stored the selected polar as its index in this list, so the order stays. Rows are wind
 * angles, columns wind speeds.
 */
export const BUILTIN_POLARS: readonly Polar[] = [
  polar(
    'Generic 40ft Cruiser',
    `0   0   0   0   0   0   0   0   0
     1.5 2   2.5 3   3.2 3.5 3.5 3   2.5
     3   4   4.8 5.3 5.6 5.8 5.8 5.5 5
     3.8 4.8 5.5 6   6.3 6.5 6.8 6.5 6
     4.2 5.2 6   6.5 6.8 7   7.2 7   6.5
     4.5 5.5 6.2 6.8 7   7.2 7.5 7.2 6.8
     4.8 5.8 6.5 7   7.3 7.5 7.8 7.5 7
     4.5 5.5 6.2 6.8 7   7.2 7.5 7.3 6.8
     3.8 4.8 5.5 6   6.3 6.5 7   6.8 6.3
     3.2 4.2 5   5.5 5.8 6   6.5 6.3 5.8
     2.8 3.8 4.5 5   5.3 5.5 6   5.8 5.3`,
  ),
  polar(
    'Cruiser-Racer 45ft',
    `0   0   0   0   0   0   0   0   0
     2   2.5 3   3.5 3.8 4   4   3.5 3
     3.5 4.5 5.5 6   6.5 6.8 7   6.5 6
     4.5 5.5 6.5 7   7.5 7.8 8   7.5 7
     5   6   7   7.5 8   8.3 8.5 8   7.5
     5.5 6.5 7.5 8   8.5 8.8 9   8.5 8
     5.8 7   7.8 8.3 8.8 9   9.5 9   8.5
     5.5 6.5 7.5 8   8.5 8.8 9.2 8.8 8.3
     4.5 5.5 6.5 7   7.5 7.8 8.5 8   7.5
     4   5   6   6.5 7   7.3 8   7.5 7
     3.5 4.5 5.5 6   6.5 6.8 7.5 7   6.5`,
  ),
  polar(
    'Small Cruiser 32ft',
    `0   0   0   0   0   0   0   0   0
     1   1.5 2   2.5 2.8 3   3   2.5 2
     2.5 3.5 4.2 4.8 5   5.2 5.2 4.8 4.2
     3.2 4.2 5   5.5 5.8 6   6.2 5.8 5.2
     3.5 4.5 5.3 5.8 6.2 6.4 6.5 6.2 5.8
     3.8 4.8 5.5 6   6.3 6.5 6.8 6.5 6
     4   5   5.8 6.3 6.5 6.8 7   6.8 6.3
     3.8 4.8 5.5 6   6.3 6.5 6.8 6.5 6
     3.2 4.2 5   5.5 5.8 6   6.5 6.2 5.8
     2.8 3.8 4.5 5   5.3 5.5 6   5.8 5.3
     2.5 3.5 4.2 4.8 5   5.2 5.5 5.3 4.8`,
  ),
  polar(
    'Classic 38 (estimée)',
    `0   0   0   0   0   0   0   0   0
     1.2 1.8 2.4 2.9 3.3 3.6 3.9 3.9 3.8
     2.3 3.2 4   4.6 5.1 5.5 5.9 6   5.9
     3   4   4.7 5.3 5.8 6.1 6.5 6.6 6.5
     3.4 4.4 5.1 5.7 6.2 6.5 6.9 7   6.9
     3.6 4.6 5.4 6   6.5 6.8 7.2 7.3 7.2
     3.8 4.8 5.6 6.2 6.7 7   7.4 7.5 7.4
     3.5 4.5 5.2 5.8 6.3 6.6 7   7.1 7
     3   3.9 4.6 5.2 5.7 6   6.5 6.7 6.6
     2.6 3.4 4.1 4.7 5.1 5.4 5.9 6.1 6
     2.3 3.1 3.7 4.2 4.6 4.9 5.4 5.6 5.5`,
    { loa: 11.5, beam: 3.2, draft: 1.45, displacement: 8400, mainSail: 20, genoa: 30 },
  ),
];

const typicalBoats = new Set(BUILTIN_POLARS.map(speedsKey));

/** Whether a `speedsKey` belongs to a built-in polar, which is not the sailor's own boat. */
export const isTypicalBoat = (key: string) => typicalBoats.has(key);
