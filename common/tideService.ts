import * as v from 'valibot';
import { HOUR_MS } from './utcTime';

/** Port of the tide service: ours, which predicts for stations, or one that the user runs with a global tide model. */
export const TIDE_SERVICE_PORT = 8049;

/** Path on the page's own server that tells a page in a plain browser where the tide service is. */
export const TIDE_ENDPOINT_PATH = '/tide-endpoint';
/** Its response: the port of the tide service on this computer. */
export const TideEndpoint = v.object({ port: v.number() });

const Instant = v.pipe(v.string(), v.isoTimestamp());
const Latitude = v.pipe(v.number(), v.minValue(-90), v.maxValue(90));
/** May exceed 180° when the view crosses it. */
const Longitude = v.pipe(v.number(), v.minValue(-540), v.maxValue(540));

/** Response of `GET /health`. The status is "ok" once the service is ready. */
export const TideHealth = v.object({
  status: v.string(),
  /** Number of tidal constituents. */
  components: v.optional(v.number()),
});

/** Body of `POST /predict`. */
export const PredictionRequest = v.object({
  lat: Latitude,
  lng: Longitude,
  time_start: Instant,
  time_end: Instant,
  step_minutes: v.pipe(v.number(), v.minValue(1)),
});

/** The tide station of a prediction. A service with a global model has none. */
export const TideStation = v.object({
  name: v.string(),
  distance_km: v.number(),
  /** True outside the station's own harbour, where its tide is only an approximation. */
  is_elsewhere: v.optional(v.boolean()),
  /** Chart datum of the heights, such as "LAT". */
  datum: v.string(),
  attribution: v.string(),
});

/** Note in English and French on waters whose tide differs from the open sea's, such as behind a dam. */
const TideRemark = v.tuple([v.string(), v.string()]);

/** A station this near has the same heights as the place, except up a river. */
export const SAME_HEIGHTS_NM = 3;

/** Within this time of a high or low water at one station, its neighbours have theirs: somewhat less than half a tide. */
export const SAME_TIDE_MS = 5 * HOUR_MS;

const Heights = v.array(v.object({ time: v.string(), height_m: v.number() }));

/** Heights by time. Empty where no station is near, and behind a dam. */
export const TidePrediction = v.object({
  predictions: Heights,
  station: v.optional(TideStation),
  /**
   * The tide at further stations, for a place without one of its own: its heights lie between theirs. They begin
   * `SAME_TIDE_MS` earlier than `predictions` and end as much later, to include the same high and low waters.
   */
  other_stations: v.optional(v.array(v.object({ name: v.string(), predictions: Heights }))),
  /** True where the heights can also differ from those of all stations, such as up a river. */
  is_out_of_range: v.optional(v.boolean()),
  remark: v.optional(TideRemark),
});

/** Body of `POST /grid`. */
export const GridRequest = v.object({
  bounds: v.object({ south: Latitude, north: Latitude, west: Longitude, east: Longitude }),
  time: Instant,
  /** Grid spacing in degrees. */
  resolution: v.pipe(v.number(), v.minValue(0.01)),
});

/** Heights in metres: a row for each latitude, a column for each longitude, null where there is none. */
export const TideHeightGrid = v.object({
  lats: v.array(v.number()),
  lngs: v.array(v.number()),
  rows: v.array(v.array(v.nullable(v.number()))),
  min_height: v.optional(v.nullable(v.number())),
  max_height: v.optional(v.nullable(v.number())),
  /** Remarks on all waters within the grid. */
  remarks: v.optional(v.array(TideRemark)),
});

export type TidePrediction = v.InferOutput<typeof TidePrediction>;
export type TideStation = v.InferOutput<typeof TideStation>;
export type TideHeightGrid = v.InferOutput<typeof TideHeightGrid>;
export type PredictionRequest = v.InferOutput<typeof PredictionRequest>;
export type GridRequest = v.InferOutput<typeof GridRequest>;
