import type { LandTest } from '../../../common/land/landTest';
import { type Box, unwrapLongitude } from '../../../common/sphere';
import { utcDate, utcText } from '../../../common/utcTime';
import type { DailyMarine } from '../../core/net/forecastPoint';
import { momentOfHour } from '../../core/session/useShown';
import { type GribPoint, type GribTimeStep, gribNodeAt, gribStepValidTimeMs } from '../grib/decode/gribFile';
import { interpolateGribPoints } from '../grib/decode/interpolateGrib';
import { momentStamp } from '../momentText';
import type { WeatherSpot } from './weatherSpot';

const SYMBOLS_ACROSS = 10;
/** Minimum distance between symbols. */
const CLOSEST_DEG = 0.05;
/** Nearer to the poles nothing is drawn. */
const HIGHEST_LAT = 80;

/** Degrees between symbols, for about ten across the view: a multiple of the file's step, or that step halved repeatedly. */
export function gribDisplayStep(viewDeg: number, fileStepDeg: number): number {
  const wanted = viewDeg / SYMBOLS_ACROSS;
  if (wanted > 2 * fileStepDeg) return fileStepDeg * Math.round(wanted / fileStepDeg);
  let step = fileStepDeg;
  while (step / 2 >= Math.max(wanted, CLOSEST_DEG)) step /= 2;
  return Math.max(CLOSEST_DEG, step);
}

/** The rows or columns of a grid that get symbols. A fraction is a place between two of them. */
function displayPlaces(first: number, step: number, count: number, displayDeg: number): number[] {
  const ratio = displayDeg / Math.abs(step);
  if (ratio < 1) {
    const parts = Math.round(1 / ratio);
    return Array.from({ length: (count - 1) * parts + 1 }, (_, i) => i / parts);
  }
  const stride = Math.round(ratio);
  // At multiples of `displayDeg` if possible, so that the symbols of different files have the same places.
  const start = Math.round((Math.ceil(first / displayDeg) * displayDeg - first) / step);
  const places = Array.from({ length: count }, (_, i) => i).filter((i) => (i - start) % stride === 0);
  // A small file gets at least one symbol.
  return places.length > 0 ? places : [Math.floor(count / 2)];
}

/** Interpolates a time step between its rows and columns. Fields that one of the surrounding nodes lacks are absent. */
function pointBetween(step: GribTimeStep, row: number, column: number): GribPoint {
  const { grid } = step;
  const r = Math.floor(row);
  const c = Math.floor(column);
  const along = (atRow: number) => {
    const node = gribNodeAt(step, atRow, c);
    return column === c ? node : interpolateGribPoints(node, gribNodeAt(step, atRow, c + 1), column - c);
  };
  const point = row === r ? along(r) : interpolateGribPoints(along(r), along(r + 1), row - r);
  return { ...point, lat: grid.firstLat + row * grid.latStep, lng: grid.firstLng + column * grid.lngStep };
}

interface GridPlaces {
  rows: number[];
  columns: number[];
}

/** The rows and columns that are visible. */
function visible({ grid }: GribTimeStep, view: Box, { rows, columns }: GridPlaces): GridPlaces {
  const middle = (view.west + view.east) / 2;
  return {
    rows: rows.filter((row) => {
      const lat = grid.firstLat + row * grid.latStep;
      return lat >= view.south && lat <= view.north && Math.abs(lat) <= HIGHEST_LAT;
    }),
    columns: columns.filter((column) => {
      const lng = unwrapLongitude(grid.firstLng + column * grid.lngStep, middle);
      return lng >= view.west && lng <= view.east;
    }),
  };
}

/** The spots at sea that get a symbol. Those between the file's nodes are interpolated and faded. */
export function gribSymbolSpots(step: GribTimeStep, view: Box, isLand: LandTest): WeatherSpot[] {
  const { firstLat, latStep, rows, firstLng, lngStep, columns } = step.grid;
  const latDeg = gribDisplayStep(view.north - view.south, Math.abs(latStep));
  const lngDeg = gribDisplayStep(view.east - view.west, lngStep);
  const places = visible(step, view, {
    rows: displayPlaces(firstLat, latStep, rows, latDeg),
    columns: displayPlaces(firstLng, lngStep, columns, lngDeg),
  });
  return places.rows.flatMap((row) =>
    places.columns
      .filter((column) => !isLand(firstLat + row * latStep, firstLng + column * lngStep))
      .map((column) => ({
        ...gribSpot(step, pointBetween(step, row, column)),
        faded: !Number.isInteger(row) || !Number.isInteger(column),
      })),
  );
}

const MAX_SPOTS_ACROSS = 48;

/** The spots for the heatmap: nodes in and just around the view, thinned to the visible detail. */
export function gribFieldSpots(step: GribTimeStep, view: Box): { spots: WeatherSpot[]; stepDeg: number } {
  const { rows, columns, latStep, lngStep } = step.grid;
  const widest = Math.max(Math.abs(latStep), lngStep);
  const span = Math.max(view.north - view.south, view.east - view.west);
  const stride = Math.max(1, Math.ceil(span / MAX_SPOTS_ACROSS / widest));
  const margin = 2 * stride * widest;
  const around = {
    south: view.south - margin,
    west: view.west - margin,
    north: view.north + margin,
    east: view.east + margin,
  };
  const every = (count: number) => Array.from({ length: Math.ceil(count / stride) }, (_, i) => i * stride);
  const places = visible(step, around, { rows: every(rows), columns: every(columns) });
  const spots = places.rows.flatMap((row) =>
    places.columns.map((column) => gribSpot(step, gribNodeAt(step, row, column))),
  );
  return { spots, stepDeg: stride * widest };
}

const round = (value: number | undefined, decimals = 1) =>
  value === undefined ? null : Math.round(value * 10 ** decimals) / 10 ** decimals;
const degrees = (value: number | undefined) => (value === undefined ? null : Math.round(value) % 360);

/** Converts a point of a file to a spot. */
function gribSpot(step: GribTimeStep, point: GribPoint): WeatherSpot {
  const timeMs = gribStepValidTimeMs(step);
  const sea = gribSea(point, utcDate(timeMs));
  const windSpeed = round(point.windSpeed);
  const windDir = degrees(point.windDir);
  const hPa = round(point.pressure);
  return {
    lat: point.lat,
    lng: point.lng,
    time: momentStamp(momentOfHour(timeMs)),
    source: 'GRIB',
    wind:
      windSpeed === null || windDir === null
        ? null
        : {
            span: 'hour',
            time: utcText(timeMs),
            windSpeed,
            windDir,
            windGust: round(point.windGust),
            pressure: hPa,
            pressureTendency3h: null,
            cloudCover: null,
            precipitation: null,
          },
    pressure: hPa === null ? null : { hPa, change3h: null },
    sea: point.waveHeight ? sea : null,
    water: sea, // for its current and sea level, which are shown without waves, too
  };
}

function gribSea(point: GribPoint, date: string): DailyMarine {
  return {
    date,
    waveHeight: round(point.waveHeight),
    waveDirection: degrees(point.waveDirection),
    wavePeriod: round(point.wavePeriod),
    wavePeakPeriod: null,
    windWaveHeight: round(point.windWaveHeight),
    windWaveDirection: degrees(point.windWaveDirection),
    windWavePeriod: round(point.windWavePeriod),
    swellHeight: round(point.swellHeight),
    swellDirection: degrees(point.swellDirection),
    swellPeriod: round(point.swellPeriod),
    swellPeakPeriod: null,
    secondarySwellHeight: round(point.secondarySwellHeight),
    secondarySwellDirection: degrees(point.secondarySwellDirection),
    secondarySwellPeriod: round(point.secondarySwellPeriod),
    seaSurfaceTemp: null,
    oceanCurrentVelocity: round(point.oceanCurrentVelocity),
    oceanCurrentDirection: degrees(point.oceanCurrentDirection),
    seaLevelHeight: round(point.seaLevelHeight, 2),
    waveHeightMax: null,
    swellHeightMax: null,
  };
}
