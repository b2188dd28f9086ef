/**
 * Builds data/winds.json and data/zoneWinds.json from the COADS climatology (NOAA, in the public domain): the
 * monthly means of ships' weather reports in squares of 2°. Debian's package ferret-datasets holds the file.
 *
 *   node tools/run.mjs tools/climatology.ts [coads_climatology.cdf]
 */

import { readFileSync, writeFileSync } from 'node:fs';
import { NetCDFReader } from 'netcdfjs';
import { RAD } from '../common/angles';
import { isLand } from '../common/land/landTest';
import { type Box, boxAround, boxContains, METRES_PER_NM } from '../common/sphere';
import {
  COLUMNS,
  meanWindAt,
  ROWS,
  SQUARE_DEG,
  squareIndex,
  WIND_UNIT_KN,
} from '../ui/geo/climate/climatology';
import { OCEAN_ZONE_BOUNDS } from '../ui/geo/climate/namedZones';
import { type MeanWind, windStatistics } from '../ui/geo/climate/windClimate';
import { ensureLandLoaded } from '../ui/geo/land/loadLand';

const SOURCE = process.argv[2] ?? '/usr/share/ferret-vis/data/coads_climatology.cdf';
const MONTHS = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12];
const KN_PER_MS = 3600 / METRES_PER_NM;

/** Mean wind that ships reported in one square and month, in knots. */
interface Report {
  east: number;
  north: number;
  speed: number;
}
type Place = { month: number; row: number; column: number };
type Reports = (place: Place) => Report | null;

const latOf = (row: number) => -90 + SQUARE_DEG * (row + 0.5);
const lngOf = (column: number) => -180 + SQUARE_DEG * (column + 0.5);

/** Reads the source and returns a function for the mean of one square and month; null where there are no reports. */
function readReports(file: string): Reports {
  const source = new NetCDFReader(readFileSync(file));
  const read = (name: string) => source.getDataVariable(name).flat() as number[];
  const [speeds, easts, norths, seas] = [read('WSPD'), read('UWND'), read('VWND'), read('SST')];
  const [lats, lngs] = [read('COADSY'), read('COADSX')];
  if (lats.length !== ROWS || lngs.length !== COLUMNS || lats[0] !== latOf(0))
    throw new Error(`${file} has another grid than the expected one of 2°`);
  const firstColumn = ((lngs[0] ?? 0) - lngOf(0)) / SQUARE_DEG;
  return ({ month, row, column }) => {
    const sourceColumn = (column - firstColumn + 2 * COLUMNS) % COLUMNS;
    const index = ((month - 1) * ROWS + row) * COLUMNS + sourceColumn;
    const [speed = Number.NaN, east = 0, north = 0] = [speeds[index], easts[index], norths[index]];
    // A square without reports has a huge negative number. Reports without a sea temperature come from camps on the ice.
    if (!(speed >= 0) || (seas[index] ?? 0) < -100) return null;
    return { east: east * KN_PER_MS, north: north * KN_PER_MS, speed: speed * KN_PER_MS };
  };
}

/** Weighted mean of some reports; null without any. */
function meanOf(reports: Iterable<[report: Report, weight: number]>): Report | null {
  const sum = { east: 0, north: 0, speed: 0, weight: 0 };
  for (const [{ east, north, speed }, weight] of reports) {
    sum.east += weight * east;
    sum.north += weight * north;
    sum.speed += weight * speed;
    sum.weight += weight;
  }
  const { weight } = sum;
  return weight === 0
    ? null
    : { east: sum.east / weight, north: sum.north / weight, speed: sum.speed / weight };
}

/** Yields the squares around a place, with their distance in squares. */
function* around({ month, row, column }: Place, reach: number) {
  for (let up = -reach; up <= reach; up++) {
    if (row + up < 0 || row + up >= ROWS) continue;
    for (let right = -reach; right <= reach; right++)
      yield { month, row: row + up, column: column + right, squares: Math.hypot(up, right) };
  }
}

/**
 * Estimates the standard error of a square's monthly means from the differences between neighbouring squares through the year.
 * It is small where many ships sail, and large in the Southern Ocean, where a month may rest on one report.
 */
function noiseKn(reports: Reports, row: number, column: number): number {
  let sumOfSquares = 0;
  let count = 0;
  for (const month of MONTHS) {
    for (const place of around({ month, row, column }, 2)) {
      const report = reports(place);
      const eastern = reports({ ...place, column: place.column + 1 });
      if (!report || !eastern) continue;
      sumOfSquares += (report.east - eastern.east) ** 2 + (report.north - eastern.north) ** 2;
      count += 4; // two directions, and the difference of two means has the noise of both
    }
  }
  return count === 0 ? 0 : Math.sqrt(sumOfSquares / count);
}

/** Target for the standard error. A mean is taken over as many squares as it needs to reach this target. */
const WANTED_NOISE_KN = 1;
/** A square without reports gets its neighbours' wind if there are any within this many squares. */
const FILL_SQUARES = 2;

/** Gaussian smoothing over the neighbourhood: the noisier a square, the wider the bell curve. */
function smooth(reports: Reports, place: Place, noise: number): Report | null {
  // A bell curve of this width averages over 4π · width² squares, which reduces the noise to the target error.
  const width = noise / WANTED_NOISE_KN / Math.sqrt(4 * Math.PI);
  const bell = Math.min(3, Math.max(width, reports(place) ? 0.3 : 1));
  const near: [Report, number][] = [];
  let nearest = Number.POSITIVE_INFINITY;
  for (const { squares, ...neighbour } of around(place, Math.max(FILL_SQUARES, Math.ceil(2.5 * bell)))) {
    const report = reports(neighbour);
    if (!report) continue;
    near.push([report, Math.exp(-0.5 * (squares / bell) ** 2)]);
    nearest = Math.min(nearest, squares);
  }
  return nearest > FILL_SQUARES ? null : meanOf(near);
}

/** Finds by bisection the spread of winds around their mean vector that gives the observed mean speed. */
function meanWind({ east, north, speed }: Report): MeanWind {
  let [low, high] = [0.5, 40];
  while (high - low > 0.01) {
    const spreadKn = (low + high) / 2;
    if (windStatistics({ eastKn: east, northKn: north, spreadKn }).meanKn < speed) low = spreadKn;
    else high = spreadKn;
  }
  return { eastKn: east, northKn: north, spreadKn: low };
}

function buildWinds(reports: Reports): Float32Array {
  const winds = new Float32Array(3 * MONTHS.length * ROWS * COLUMNS);
  for (let row = 0; row < ROWS; row++) {
    for (let column = 0; column < COLUMNS; column++) {
      const noise = noiseKn(reports, row, column);
      for (const month of MONTHS) {
        const mean = smooth(reports, { month, row, column }, noise);
        if (!mean) continue;
        const { eastKn, northKn, spreadKn } = meanWind(mean);
        const wind = squareIndex(month, row, column);
        winds[wind.east] = eastKn / WIND_UNIT_KN;
        winds[wind.north] = northKn / WIND_UNIT_KN;
        winds[wind.spread] = spreadKn / WIND_UNIT_KN;
      }
    }
  }
  return winds;
}

const ZONE_UNIT_KN = 0.2;

/** One row of the result: east, north and spread for each month. */
function yearRow(year: readonly (MeanWind | null)[]): number[] {
  return year.flatMap((wind) => {
    if (!wind) throw new Error('A zone lacks a month');
    return [wind.eastKn, wind.northKn, wind.spreadKn].map((kn) => Math.round(kn / ZONE_UNIT_KN));
  });
}

/** Mean wind of a named zone: of all reports within its outline, weighted by the area of their squares. */
function windWithin(reports: Reports, box: Box, month: number): MeanWind | null {
  const within: [Report, number][] = [];
  for (let row = 0; row < ROWS; row++) {
    for (let column = 0; column < COLUMNS; column++) {
      const report = boxContains(box, latOf(row), lngOf(column)) && reports({ month, row, column });
      if (report) within.push([report, Math.cos(latOf(row) * RAD)]);
    }
  }
  const mean = meanOf(within);
  return mean && meanWind(mean);
}

/** Whether there are reports from any of the four squares around a grid point. */
function isReported(reports: Reports, lat: number, lng: number, month: number): boolean {
  const [row, column] = [(lat + 90) / SQUARE_DEG, (lng + 180) / SQUARE_DEG];
  const squares = [row - 1, row].flatMap((r) =>
    [column - 1, column].map((c) => ({ month, row: r, column: c })),
  );
  return squares.some(reports);
}

/** Left out of the grid: it has reports, but belongs to no ocean zone. */
const CASPIAN_SEA: Box = { south: 36, north: 47, west: 46, east: 55 };

/** Rows for the grid points at sea that have reports in every month. */
function gridRows(reports: Reports, winds: Float32Array): number[][] {
  const rows: number[][] = [];
  for (let lat = -80; lat <= 80; lat += 10) {
    for (let lng = -170; lng <= 180; lng += 10) {
      if (isLand(lat, lng) || boxContains(CASPIAN_SEA, lat, lng)) continue;
      if (!MONTHS.every((month) => isReported(reports, lat, lng, month))) continue;
      rows.push([lat, lng, ...yearRow(MONTHS.map((month) => meanWindAt({ winds }, lat, lng, month)))]);
    }
  }
  return rows;
}

await ensureLandLoaded();
const reports = readReports(SOURCE);
const winds = buildWinds(reports);
const named = OCEAN_ZONE_BOUNDS.map(({ id, polygon }) => {
  const box = boxAround(polygon.map(([lat, lng]) => ({ lat, lng }))) as Box;
  return `"${id}":${JSON.stringify(yearRow(MONTHS.map((month) => windWithin(reports, box, month))))}`;
});
const grid = gridRows(reports, winds).map((row) => JSON.stringify(row));
console.log(`${named.length} named zones, ${grid.length} grid points`);

const bytes = Buffer.from(Int8Array.from(winds, Math.round).buffer);
writeFileSync('data/winds.json', `${JSON.stringify({ winds: bytes.toString('base64') })}\n`);
writeFileSync(
  'data/zoneWinds.json',
  `{"unitKn":${ZONE_UNIT_KN},"named":{\n${named.join(',\n')}\n},"grid":[\n${grid.join(',\n')}\n]}\n`,
);
