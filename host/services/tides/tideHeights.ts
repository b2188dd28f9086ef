import { near, nearest, type Station, stations, stationsById } from '@neaps/tide-database';
import { useStation as predictor } from '@neaps/tide-predictor';
import { foldLongitude } from '../../../common/sphere';
import type {
  GridRequest,
  PredictionRequest,
  TideHeightGrid,
  TidePrediction,
} from '../../../common/tideService';

/** Farther from a harbour its tide says little. */
const REACH_KM = 25;

/** Sums about the mean level count from it where the station has no other datum. */
const MEAN_LEVEL = 'MSL';

/** What the clocks of a zone show at one moment of the northern winter. */
const clocks = new Map<string, string>();
function clockIn(timeZone: string): string {
  const known = clocks.get(timeZone);
  const clock = known ?? new Date('2026-01-01').toLocaleTimeString('en', { timeZone });
  clocks.set(timeZone, clock);
  return clock;
}

/**
 * A secondary port or stream has the times of a standard one and a difference to them, both by the clocks of the place.
 * Where these differ, its times come out wrong by as much, and old clocks aren't known for certain.
 */
export function hasOtherClock({ offsets, current, timezone }: Station): boolean {
  const standard = stationsById.get((offsets ?? current?.offsets)?.reference ?? '');
  return standard !== undefined && clockIn(timezone) !== clockIn(standard.timezone);
}

const isFreeTide = (station: Station) =>
  station.kind === 'tide' && station.license.commercial_use && !hasOtherClock(station);

/** How far the moon's part of the tide rises there above the mean level. */
const moonTideM = ({ harmonic_constituents, offsets }: Station) =>
  (harmonic_constituents.find(({ name }) => name === 'M2')?.amplitude ?? 0) *
  (offsets?.height?.type === 'ratio' ? (offsets.height.high ?? 1) : 1);

const stationsWithin = ({ latitude, longitude }: Station, maxDistance: number) =>
  near({ latitude, longitude, maxDistance }).flatMap(([other]) => (isFreeTide(other) ? other : []));

/** A gauge above a lock or a weir knows next to nothing of the tide in the harbour below. */
const isBehindLock = (station: Station) =>
  stationsWithin(station, 3).some((other) => moonTideM(other) > Math.max(0.3, 10 * moonTideM(station)));

/** Several gauges have stood in some harbours: the short record of an old one can be ten minutes off. */
const SAME_HARBOUR_KM = 2;
const MUCH_BETTER = 10;

/** Outside the United States the secondary ports are from old tables: a gauge knows better, even a poor one. */
const isFromOldTable = ({ offsets, country_code }: Station) => offsets !== undefined && country_code !== 'US';

const isOutdone = (station: Station) =>
  stationsWithin(station, SAME_HARBOUR_KM).some((other) => {
    if (isFromOldTable(other) !== isFromOldTable(station)) return isFromOldTable(station);
    const gain = (other.quality?.score ?? 0) - (station.quality?.score ?? 0);
    return gain >= MUCH_BETTER && !isBehindLock(other);
  });

let known: Set<Station> | undefined;

/** Found out at the first question, so that the service is ready soon. */
const harbours = () => {
  known ??= new Set(
    stations.filter((station) => isFreeTide(station) && !isBehindLock(station) && !isOutdone(station)),
  );
  return known;
};

const stationNear = (lat: number, lng: number) =>
  nearest({
    latitude: lat,
    longitude: foldLongitude(lng),
    maxDistance: REACH_KM,
    filter: (station) => harbours().has(station),
  });

const predictorOf = (station: Station) => predictor({ ...station, disclaimers: station.disclaimers ?? '' });

const inMillimetres = (metres: number) => Math.round(metres * 1000) / 1000;

/** The heights at the nearest station, above its chart datum. */
export function predictHeights(request: PredictionRequest): TidePrediction {
  const found = stationNear(request.lat, request.lng);
  if (!found) return { predictions: [] };
  const [station, distanceKm] = found;
  const tide = predictorOf(station);
  const { timeline } = tide.getTimelinePrediction({
    start: new Date(request.time_start),
    end: new Date(request.time_end),
    timeFidelity: request.step_minutes * 60,
  });
  return {
    predictions: timeline.map(({ time, level }) => ({
      time: time.toISOString(),
      height_m: inMillimetres(level),
    })),
    station: {
      name: station.name,
      distance_km: Math.round(distanceKm * 10) / 10,
      datum: tide.defaultDatum ?? MEAN_LEVEL,
      attribution: station.attribution,
    },
  };
}

const stepsFrom = (from: number, to: number, step: number) =>
  Array.from(
    { length: Math.floor((to - from) / step + 1e-6) + 1 },
    (_, i) => Math.round((from + i * step) * 1e6) / 1e6,
  );

/** For each place of a grid the height at its nearest station. */
export function heightGrid({ bounds, time, resolution }: GridRequest): TideHeightGrid {
  const lats = stepsFrom(bounds.south, bounds.north, resolution);
  const lngs = stepsFrom(bounds.west, bounds.east, resolution);
  const at = new Date(time);
  const levels = new Map<Station, number>();
  const levelOf = (station: Station) => {
    const level =
      levels.get(station) ?? inMillimetres(predictorOf(station).getWaterLevelAtTime({ time: at }).level);
    levels.set(station, level);
    return level;
  };
  const rows = lats.map((lat) =>
    lngs.map((lng) => {
      const found = stationNear(lat, lng);
      return found && levelOf(found[0]);
    }),
  );
  const known = [...levels.values()];
  return {
    lats,
    lngs,
    rows,
    min_height: known.length > 0 ? Math.min(...known) : null,
    max_height: known.length > 0 ? Math.max(...known) : null,
  };
}
