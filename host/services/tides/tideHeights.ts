import type { Station } from '@neaps/tide-database';
import { useStation as predictor } from '@neaps/tide-predictor';
import type {
  GridRequest,
  PredictionRequest,
  TideHeightGrid,
  TidePrediction,
} from '../../../common/tideService';
import { oddWaterAt } from './dammedWaters';
import { gaugeOfWater, gaugesAtSea } from './gaugeOfWater';
import { gaugeName, SAME_HARBOUR_KM } from './gauges';

/** Sums about the mean level count from it where the station has no other datum. */
const MEAN_LEVEL = 'MSL';

const predictorOf = (station: Station) => predictor({ ...station, disclaimers: station.disclaimers ?? '' });

const inMillimetres = (metres: number) => Math.round(metres * 1000) / 1000;

/** The heights at the gauge of the same water, above its chart datum. */
export function predictHeights(request: PredictionRequest): TidePrediction {
  const odd = oddWaterAt(request);
  if (odd && !odd.hasSeaTide) return { predictions: [], remark: odd.remark };
  const found = gaugeOfWater(request);
  if (!found) return { predictions: [] };
  const { station, distanceKm } = found;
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
      name: gaugeName(station),
      distance_km: Math.round(distanceKm * 10) / 10,
      is_elsewhere: distanceKm > SAME_HARBOUR_KM,
      datum: tide.defaultDatum ?? MEAN_LEVEL,
      attribution: station.attribution,
    },
    ...(odd && { remark: odd.remark }),
  };
}

const stepsFrom = (from: number, to: number, step: number) =>
  Array.from(
    { length: Math.floor((to - from) / step + 1e-6) + 1 },
    (_, i) => Math.round((from + i * step) * 1e6) / 1e6,
  );

/** For each place of a grid at sea the height at its gauge. */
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
  const gaugeAt = gaugesAtSea();
  const remarks = new Set<[string, string]>();
  const rows = lats.map((lat) =>
    lngs.map((lng) => {
      const odd = oddWaterAt({ lat, lng });
      if (odd) remarks.add(odd.remark);
      const found = odd && !odd.hasSeaTide ? null : gaugeAt({ lat, lng });
      return found && levelOf(found.station);
    }),
  );
  if (levels.size === 0 && remarks.size === 0) {
    // A view of one harbour, which the coarse coast calls land, still tells how high its tide stands.
    const middle = { lat: (bounds.south + bounds.north) / 2, lng: (bounds.west + bounds.east) / 2 };
    const found = gaugeOfWater(middle);
    if (found) levelOf(found.station);
  }
  const known = [...levels.values()];
  return {
    lats,
    lngs,
    rows,
    min_height: known.length > 0 ? Math.min(...known) : null,
    max_height: known.length > 0 ? Math.max(...known) : null,
    remarks: [...remarks],
  };
}
