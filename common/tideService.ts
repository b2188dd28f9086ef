import * as v from 'valibot';

/** Where a tide service answers, ours or one that the sailor runs with a model of the whole sea. */
export const TIDE_SERVICE_PORT = 8049;

const Instant = v.pipe(v.string(), v.isoTimestamp());
const Latitude = v.pipe(v.number(), v.minValue(-90), v.maxValue(90));
/** Goes on beyond 180° where a view reaches over it. */
const Longitude = v.pipe(v.number(), v.minValue(-540), v.maxValue(540));

/** Asked with GET /health: "ok" once it is ready. */
export const TideHealth = v.object({
  status: v.string(),
  /** How many tidal constituents it knows. */
  components: v.optional(v.number()),
});

/** Posted to /predict. */
export const PredictionRequest = v.object({
  lat: Latitude,
  lng: Longitude,
  time_start: Instant,
  time_end: Instant,
  step_minutes: v.pipe(v.number(), v.minValue(1)),
});

/** Whose tide it is. A service with a model of the whole sea names none. */
export const TideStation = v.object({
  name: v.string(),
  distance_km: v.number(),
  /** Whether the place lies outside the harbour of that station, so that its tide is about the same only. */
  is_elsewhere: v.optional(v.boolean()),
  /** What the heights count from, as charts name it: "LAT". */
  datum: v.string(),
  attribution: v.string(),
});

/** What is true in a water that has another tide than the sea outside, or none; in English and French. */
const TideRemark = v.tuple([v.string(), v.string()]);

/** Heights in metres, in the order of their times. There are none where no station is near, nor behind a dam. */
export const TidePrediction = v.object({
  predictions: v.array(v.object({ time: v.string(), height_m: v.number() })),
  station: v.optional(TideStation),
  remark: v.optional(TideRemark),
});

/** Posted to /grid. */
export const GridRequest = v.object({
  bounds: v.object({ south: Latitude, north: Latitude, west: Longitude, east: Longitude }),
  time: Instant,
  /** Degrees from one height to the next. */
  resolution: v.pipe(v.number(), v.minValue(0.01)),
});

/** For each latitude one height in metres for each longitude; null where there is none. */
export const TideHeightGrid = v.object({
  lats: v.array(v.number()),
  lngs: v.array(v.number()),
  rows: v.array(v.array(v.nullable(v.number()))),
  min_height: v.optional(v.nullable(v.number())),
  max_height: v.optional(v.nullable(v.number())),
  /** Of the waters in the grid that have any. */
  remarks: v.optional(v.array(TideRemark)),
});

export type TidePrediction = v.InferOutput<typeof TidePrediction>;
export type TideStation = v.InferOutput<typeof TideStation>;
export type TideHeightGrid = v.InferOutput<typeof TideHeightGrid>;
export type PredictionRequest = v.InferOutput<typeof PredictionRequest>;
export type GridRequest = v.InferOutput<typeof GridRequest>;
