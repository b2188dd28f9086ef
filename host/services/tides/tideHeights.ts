import type { Station } from '@neaps/tide-database';
import { useStation as predictor } from '@neaps/tide-predictor';
import {
  type GridRequest,
  type PredictionRequest,
  SAME_TIDE_MS,
  type TideHeightGrid,
  type TidePrediction,
} from '../../../common/tideService';
import { enclosedWaterAt } from './enclosedWaters';
import { datumOf, gaugeName, SAME_HARBOUR_KM } from './gauges';
import { gaugeOfWater, gaugesAtSea, gaugesOfWater } from './gaugesOfWater';

export const predictorOf = (station: Station) =>
  predictor({ ...station, chart_datum: datumOf(station), disclaimers: station.disclaimers ?? '' });

const roundToMillimetres = (metres: number) => Math.round(metres * 1000) / 1000;

/** The heights of tide at a station, with `marginMs` more at both ends of the requested time. */
function heightsAt(station: Station, request: PredictionRequest, marginMs = 0) {
  const { timeline } = predictorOf(station).getTimelinePrediction({
    start: new Date(Date.parse(request.time_start) - marginMs),
    end: new Date(Date.parse(request.time_end) + marginMs),
    timeFidelity: request.step_minutes * 60,
  });
  return timeline.map(({ time, level }) => ({
    time: time.toISOString(),
    height_m: roundToMillimetres(level),
  }));
}

const MAX_CACHED_PLACES = 1000;
/** Cache of `gaugesOfWater`, by position: the page requests the same places for one time after another. */
const gaugesByPlace = new Map<string, ReturnType<typeof gaugesOfWater>>();

function cachedGauges({ lat, lng }: PredictionRequest) {
  const place = `${lat} ${lng}`;
  const cached = gaugesByPlace.get(place);
  if (cached !== undefined) return cached;
  if (gaugesByPlace.size >= MAX_CACHED_PLACES) gaugesByPlace.clear();
  const gauges = gaugesOfWater({ lat, lng });
  gaugesByPlace.set(place, gauges);
  return gauges;
}

/**
 * Predicts the heights of tide at the gauge nearest to a place by water, above that gauge's datum, and at those around a place
 * without a gauge of its own. There are no heights behind a dam, or if no gauge is near enough.
 */
export function predictHeights(request: PredictionRequest): TidePrediction {
  const enclosedWater = enclosedWaterAt(request);
  if (enclosedWater && !enclosedWater.hasSeaTide) return { predictions: [], remark: enclosedWater.remark };
  const gauges = cachedGauges(request);
  if (!gauges) return { predictions: [] };
  const { station, distanceKm, others, isOutOfRange } = gauges;
  return {
    predictions: heightsAt(station, request),
    station: {
      name: gaugeName(station),
      distance_km: Math.round(distanceKm * 10) / 10,
      is_elsewhere: distanceKm > SAME_HARBOUR_KM,
      datum: datumOf(station),
      attribution: station.attribution,
    },
    other_stations: others.map((other) => ({
      name: gaugeName(other),
      predictions: heightsAt(other, request, SAME_TIDE_MS),
    })),
    is_out_of_range: isOutOfRange || enclosedWater !== undefined,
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
