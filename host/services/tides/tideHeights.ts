import type { Station } from '@neaps/tide-database';
import { useStation as predictor } from '@neaps/tide-predictor';
import type {
  GridRequest,
  PredictionRequest,
  TideHeightGrid,
  TidePrediction,
} from '../../../common/tideService';
import { enclosedWaterAt } from './enclosedWaters';
import { gaugeOfWater, gaugesAtSea } from './gaugeOfWater';
import { gaugeName, SAME_HARBOUR_KM } from './gauges';

/** The datum of a station that names none. */
const MEAN_LEVEL = 'MSL';

const predictorOf = (station: Station) => predictor({ ...station, disclaimers: station.disclaimers ?? '' });

const roundToMillimetres = (metres: number) => Math.round(metres * 1000) / 1000;

/**
 * Predicts the heights of tide at the gauge nearest to a place by water, above that gauge's datum. There are no heights behind
 * a dam, or if no gauge is near enough.
 */
export function predictHeights(request: PredictionRequest): TidePrediction {
  const enclosedWater = enclosedWaterAt(request);
  if (enclosedWater && !enclosedWater.hasSeaTide) return { predictions: [], remark: enclosedWater.remark };
  const gauge = gaugeOfWater(request);
  if (!gauge) return { predictions: [] };
  const { station, distanceKm } = gauge;
  const tide = predictorOf(station);
  const { timeline } = tide.getTimelinePrediction({
    start: new Date(request.time_start),
    end: new Date(request.time_end),
    timeFidelity: request.step_minutes * 60,
  });
  return {
    predictions: timeline.map(({ time, level }) => ({
      time: time.toISOString(),
      height_m: roundToMillimetres(level),
    })),
    station: {
      name: gaugeName(station),
      distance_km: Math.round(distanceKm * 10) / 10,
      is_elsewhere: distanceKm > SAME_HARBOUR_KM,
      datum: tide.defaultDatum ?? MEAN_LEVEL,
      attribution: station.attribution,
    },
    ...(enclosedWater && { remark: enclosedWater.remark }),
  };
}

const stepsFrom = (from: number, to: number, step: number) =>
  Array.from(
    { length: Math.floor((to - from) / step + 1e-6) + 1 },
    (_, i) => Math.round((from + i * step) * 1e6) / 1e6,
  );

/** The height at one moment for each place of a grid; null on land, behind dams and far from all gauges. */
export function heightGrid({ bounds, time, resolution }: GridRequest): TideHeightGrid {
  const lats = stepsFrom(bounds.south, bounds.north, resolution);
  const lngs = stepsFrom(bounds.west, bounds.east, resolution);
  const date = new Date(time);
  const heights = new Map<Station, number>();
  const heightAt = (station: Station) => {
    const height =
      heights.get(station) ??
      roundToMillimetres(predictorOf(station).getWaterLevelAtTime({ time: date }).level);
    heights.set(station, height);
    return height;
  };
  const gaugeAt = gaugesAtSea();
  const remarks = new Set<[string, string]>();
  const rows = lats.map((lat) =>
    lngs.map((lng) => {
      const enclosedWater = enclosedWaterAt({ lat, lng });
      if (enclosedWater) remarks.add(enclosedWater.remark);
      const gauge = enclosedWater && !enclosedWater.hasSeaTide ? null : gaugeAt({ lat, lng });
      return gauge && heightAt(gauge.station);
    }),
  );
  if (heights.size === 0 && remarks.size === 0) {
    // A view of a single harbour is all land in the coarse coastline. Its range of heights still comes from its gauge.
    const middle = { lat: (bounds.south + bounds.north) / 2, lng: (bounds.west + bounds.east) / 2 };
    const gauge = gaugeOfWater(middle);
    if (gauge) heightAt(gauge.station);
  }
  const allHeights = [...heights.values()];
  return {
    lats,
    lngs,
    rows,
    min_height: allHeights.length > 0 ? Math.min(...allHeights) : null,
    max_height: allHeights.length > 0 ? Math.max(...allHeights) : null,
    remarks: [...remarks],
  };
}
