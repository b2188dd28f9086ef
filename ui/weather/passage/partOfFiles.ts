import { maxBy } from '../../../common/maxBy';
import { type Box, boxCovers, foldLongitude, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { lastValueMs } from '../areas/forecastArea';
import { hasGribField } from '../at/readGribAt';
import { type LoadedWeather, NOTHING_KNOWN, type WeatherHere, weatherAt } from '../at/weatherAt';
import { filesThatSpeak, milesBetween, WARNING_REACH_NM } from '../at/witnesses';
import { type GribFile, type GribTimeStep, gribBounds, gribStepValidTimeMs } from '../grib/decode/gribFile';
import { NEAR_MS, nearestGribStep } from '../grib/decode/gribLookUp';
import { nodeFinder } from '../grib/decode/nodeFinder';
import { completeSeries, emptySeries, type Lattice, latticeOver, nodesOf } from './lattice';
import {
  LONGEST_STEP_MS,
  type WeatherField,
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
} from './weatherGrid';

type ReadField = (weather: WeatherHere) => number | null | undefined;

/** What the router reads of the weather at a place. */
const FIELDS: readonly (readonly [WeatherField, ReadField])[] = [
  ['windSpeed', ({ wind }) => wind?.value.speed],
  ['windDirection', ({ wind }) => wind?.value.direction],
  ['windGust', ({ wind }) => wind?.value.gust],
  ['pressure', ({ pressure }) => pressure?.value],
  ['waveHeight', ({ sea }) => sea?.value.height],
  ['waveDirection', ({ sea }) => sea?.value.direction],
  ['wavePeriod', ({ sea }) => sea?.value.period],
  ['peakPeriod', ({ sea }) => sea?.value.peakPeriod],
  ['windWaveHeight', ({ sea }) => sea?.value.windWaveHeight],
  ['windWaveDirection', ({ sea }) => sea?.value.windWaveDirection],
  ['windWavePeriod', ({ sea }) => sea?.value.windWavePeriod],
  ['swellHeight', ({ sea }) => sea?.value.swellHeight],
  ['swellDirection', ({ sea }) => sea?.value.swellDirection],
  ['swellPeriod', ({ sea }) => sea?.value.swellPeriod],
  ['currentVelocity', ({ current }) => current?.value.velocity],
  ['currentDirection', ({ current }) => current?.value.direction],
];

/** Maximum number of look-ups, one for each node and hour. */
const MAX_LOOKUPS = 150_000;
/** Up to this number every hour is looked up: a file's steps are longer, and a tide can turn between them. Else it is every third. */
const MAX_HOURLY = 50_000;
/** With nodes farther apart nothing could be searched. A file with so many hours takes as long as it takes. */
const COARSEST_DEG = 4;

/**
 * The steps of a file that tell the wind, in order; of an ensemble those of the first member. One far from all others tells nothing of the
 * hours between, and may have a damaged date.
 */
function stepsWithWind({ timeSteps }: GribFile): GribTimeStep[] {
  const steps = timeSteps
    .filter(({ fields, member }) => fields.windU && member === timeSteps[0]?.member)
    .sort((a, b) => gribStepValidTimeMs(a) - gribStepValidTimeMs(b));
  const isNear = (a: GribTimeStep | undefined, b: GribTimeStep | undefined) =>
    a && b && gribStepValidTimeMs(b) - gribStepValidTimeMs(a) <= LONGEST_STEP_MS;
  return steps.filter((step, i) => isNear(steps[i - 1], step) || isNear(step, steps[i + 1]));
}

/** The hours of some files, and others between them at least every `stepMs`, from the last one before `fromMs` on. */
function hoursOf(files: readonly FileInArea[], fromMs: number, stepMs: number): Float64Array {
  const hours = new Set<number>();
  for (const { steps } of files) {
    const times = steps.map(gribStepValidTimeMs);
    for (const [i, endMs] of times.entries()) {
      hours.add(endMs);
      const startMs = times[i - 1] ?? endMs;
      if (endMs - startMs > LONGEST_STEP_MS) continue; // between them nothing is known
      for (let time = Math.ceil(startMs / stepMs) * stepMs; time < endMs; time += stepMs) hours.add(time);
    }
  }
  const inOrder = [...hours].sort((a, b) => a - b);
  const start = inOrder.findLastIndex((time) => time <= fromMs);
  return Float64Array.from(inOrder.slice(Math.max(0, start)));
}

/** The distance between a file's nodes; the longer one if they differ. */
const stepDegOf = ({ grid }: GribTimeStep) => Math.max(Math.abs(grid.latStep), grid.lngStep);

/** A file with the part of its area that is searched. */
export interface FileInArea {
  file: GribFile;
  box: Box;
  /** Those that tell the wind, in order. */
  steps: readonly [GribTimeStep, ...GribTimeStep[]];
}

/** Null for a file without wind there. */
export function fileInArea(file: GribFile, area: Box): FileInArea | null {
  const [first, ...others] = stepsWithWind(file);
  const box = first && boxWithin(area, first);
  return box ? { file, box, steps: [first, ...others] } : null;
}

const squareDegrees = ({ south, north, west, east }: Box) => (north - south) * (east - west);

const boxAroundBoth = (a: Box, b: Box): Box => ({
  south: Math.min(a.south, b.south),
  north: Math.max(a.north, b.north),
  west: Math.min(a.west, b.west),
  east: Math.max(a.east, b.east),
});

/** Whether two files have the same nodes where both reach. */
function haveSameNodes({ steps: [a] }: FileInArea, { steps: [b] }: FileInArea): boolean {
  const [latStep, lngStep] = [Math.abs(a.grid.latStep), a.grid.lngStep];
  const isWhole = (steps: number) => Math.abs(steps - Math.round(steps)) < 0.01;
  return (
    Math.abs(latStep - Math.abs(b.grid.latStep)) < 1e-6 &&
    Math.abs(lngStep - b.grid.lngStep) < 1e-6 &&
    isWhole((a.grid.firstLat - b.grid.firstLat) / latStep) &&
    isWhole((a.grid.firstLng - b.grid.firstLng) / lngStep)
  );
}

/**
 * Files that are told together, the finest first: those with the same nodes that overlap, as daily ones do. Each alone would tell the same
 * again.
 */
export function toldTogether(files: readonly FileInArea[]): FileInArea[][] {
  const groups: { box: Box; files: FileInArea[] }[] = [];
  for (const file of files) {
    const group = groups.find(({ box, files: [other] }) => {
      const sum = squareDegrees(box) + squareDegrees(file.box);
      return other && haveSameNodes(file, other) && squareDegrees(boxAroundBoth(box, file.box)) <= sum;
    });
    if (group) {
      group.box = boxAroundBoth(group.box, file.box);
      group.files.push(file);
    } else groups.push({ box: file.box, files: [file] });
  }
  const stepOf = ([file]: readonly FileInArea[]) => (file ? stepDegOf(file.steps[0]) : 0);
  return groups.map(({ files }) => files).sort((a, b) => stepOf(a) - stepOf(b));
}

/** The part of a file's area that lies within another; null without any. */
function boxWithin(area: Box, step: GribTimeStep): Box | null {
  const { south, north, west, east } = gribBounds(step);
  const middle = (west + east) / 2;
  const shiftDeg = unwrapLongitude(middle, (area.west + area.east) / 2) - middle;
  const isRound = step.grid.columns * step.grid.lngStep > 359;
  const box = {
    south: Math.max(area.south, south),
    north: Math.min(area.north, north),
    west: isRound ? area.west : Math.max(area.west, west + shiftDeg),
    east: isRound ? area.east : Math.min(area.east, east + shiftDeg),
  };
  return box.south <= box.north && box.west <= box.east ? box : null;
}

/**
 * The nodes and hours to look up, as many as the limits allow: the file's own, with `margin` rows and columns around them, or only every
 * second, fourth, … row and column.
 */
function lookUpsIn(
  box: Box,
  files: readonly [FileInArea, ...FileInArea[]],
  { fromMs, margin }: { fromMs: number; margin: number },
): { lattice: Lattice; times: Float64Array } {
  const [first] = files[0].steps;
  const { firstLat, firstLng } = first.grid;
  const origin = { lat: firstLat, lng: unwrapLongitude(firstLng, box.west) };
  const latticeWith = (stepDeg: number) => {
    const marginDeg = margin * stepDeg;
    const around = {
      south: box.south - marginDeg,
      north: box.north + marginDeg,
      west: box.west - marginDeg,
      east: box.east + marginDeg,
    };
    return latticeOver(around, stepDeg, origin);
  };
  let stepDeg = stepDegOf(first);
  let lattice = latticeWith(stepDeg);
  const isWithin = (limit: number, { length }: Float64Array) =>
    lattice.rows * lattice.columns * length <= limit;
  const hourly = hoursOf(files, fromMs, HOUR_MS);
  if (isWithin(MAX_HOURLY, hourly)) return { lattice, times: hourly };
  const times = hoursOf(files, fromMs, 3 * HOUR_MS);
  while (!isWithin(MAX_LOOKUPS, times) && stepDeg < COARSEST_DEG) {
    stepDeg *= 2;
    lattice = latticeWith(stepDeg);
  }
  return { lattice, times };
}

const withoutDoubles = (places: readonly LatLng[]): LatLng[] => [
  ...new Map(
    places.map((place) => [Math.round(1e4 * place.lat) * 1e7 + Math.round(1e4 * place.lng), place]),
  ).values(),
];

/**
 * Returns a function that gives the places where each node's weather is looked up at a time: the node itself or, in a lattice that is
 * coarser than the files, where the strongest wind of each file around it blows, so that no small gale is lost.
 */
function placesOf(
  lattice: Lattice,
  files: readonly [FileInArea, ...FileInArea[]],
): (timeMs: number) => readonly (readonly LatLng[])[] {
  const nodes = nodesOf(lattice);
  const themselves = nodes.map((node) => [node]);
  if (lattice.latStep < 1.01 * stepDegOf(files[0].steps[0])) return () => themselves;
  const { south, west } = lattice.bounds;
  const findNodes = nodeFinder({ ...lattice, firstLat: south, firstLng: foldLongitude(west) }, 0.5);
  const all = files.map(({ file }) => file);
  return (timeMs) => {
    const windiest = files.flatMap(({ file, steps }) => {
      const step = nearestGribStep({ timeSteps: [...steps] }, timeMs, NEAR_MS);
      return step ? [{ file, grid: step.grid, sources: findNodes(step) }] : [];
    });
    return nodes.map((node, i) => {
      const found = windiest.flatMap(({ file, grid, sources }) => {
        const source = sources[i] ?? -1;
        if (source < 0) return [];
        const lat = grid.firstLat + Math.floor(source / grid.columns) * grid.latStep;
        const lng = foldLongitude(grid.firstLng + (source % grid.columns) * grid.lngStep);
        return { lat, lng, file };
      });
      const places = withoutDoubles(found);
      if (places.length < 2) return places.length > 0 ? places : [node];
      // The gale of a run that a later one has replaced may not hide where that has its own.
      const speaking = found.filter((place) => filesThatSpeak(all, place, timeMs).includes(place.file));
      return speaking.length > 0 ? withoutDoubles(speaking) : places;
    });
  };
}

/** For each node the nearest place with a forecast, if it is so close that the boat can sail between them; else null. */
function placesNear(lattice: Lattice, points: Iterable<LatLng>): (LatLng | null)[] {
  const reachNm = WARNING_REACH_NM + 60 * Math.hypot(lattice.latStep, lattice.lngStep);
  const all = [...points];
  return nodesOf(lattice).map((node) => {
    const near = all
      .filter(({ lat }) => 60 * Math.abs(lat - node.lat) < reachNm)
      .map((point) => ({ point, miles: milesBetween(point, node) }))
      .filter(({ miles }) => miles < reachNm);
    return near.length > 0 ? near.reduce((a, b) => (b.miles < a.miles ? b : a)).point : null;
  });
}

/** That with the strongest wind. */
const windiestOf = (weathers: readonly WeatherHere[]): WeatherHere =>
  maxBy(weathers, ({ wind }) => wind?.value.speed) ?? weathers[0] ?? NOTHING_KNOWN;

interface PartRequest {
  departureMs: number;
  /** There is a forecast for the rest of the area. Otherwise gaps are filled from the forecasts of places nearby. */
  hasForecast: boolean;
  /** The parts of other files, which needn't be told again. */
  told: readonly WeatherGrid[];
}

/**
 * The weather on board in the part of an area that some files cover: at their own nodes and hours what `weatherAt` says of all that is on
 * board. Null if there is nothing more to tell after the departure.
 */
export async function partOfFiles(
  files: readonly FileInArea[],
  onHand: LoadedWeather,
  { departureMs, hasForecast, told }: PartRequest,
): Promise<WeatherGrid | null> {
  const [first, ...others] = files;
  if (!first) return null;
  const box = files.map((file) => file.box).reduce(boxAroundBoth);
  const endMs = Math.max(...files.map(({ steps }) => gribStepValidTimeMs(steps.at(-1) ?? steps[0])));
  const covering = told.filter(
    ({ bounds, latStep }) => boxCovers(bounds, box) && latStep <= stepDegOf(first.steps[0]),
  );
  const fromMs = Math.max(departureMs, ...covering.map(({ timeRange }) => timeRange?.endMs ?? 0));
  if (endMs <= fromMs) return null;
  const { lattice, times } = lookUpsIn(box, [first, ...others], {
    fromMs,
    margin: hasForecast ? 1 : 0, // so that what the files have at their edge goes over into the forecast
  });
  const nodes = lattice.rows * lattice.columns;
  const placesAt = placesOf(lattice, [first, ...others]);
  const near = hasForecast ? [] : placesNear(lattice, onHand.points);
  // Those of the forecast are hourly, as tides need.
  const hasCurrents = !hasForecast || files.some(({ file }) => hasGribField(file, 'oceanCurrentVelocity'));
  const fields = FIELDS.filter(([field]) => hasCurrents || !field.startsWith('current'));
  const series: WeatherGridSummary['series'] = {};
  const breathe = breather();
  for (const [hour, time] of times.entries()) {
    for (const [node, places] of placesAt(time).entries()) {
      await breathe();
      const here = windiestOf(places.map((place) => weatherAt(onHand, place, time)));
      const there = near[node] && !(here.wind && here.sea) ? weatherAt(onHand, near[node], time) : here;
      const weather = { ...here, wind: here.wind ?? there.wind, sea: here.sea ?? there.sea };
      for (const [field, read] of fields) {
        const value = read(weather);
        if (value == null) continue;
        series[field] ??= emptySeries(times.length * nodes);
        series[field][hour * nodes + node] = value;
      }
    }
  }
  await ensureLandLoaded();
  await completeSeries(lattice, times, series);
  const knownFrom = series.windSpeed?.findIndex((knots) => !Number.isNaN(knots)) ?? 0;
  const timeRange = {
    startMs: times[Math.floor(knownFrom / nodes)] ?? departureMs,
    endMs: lastValueMs({ times, series }, 'windSpeed'),
  };
  const seaEndMs = lastValueMs({ times, series }, 'waveHeight');
  return weatherGridFromSummary({ ...lattice, times, series, timeRange, seaEndMs });
}
