/*
 * Builds Open-Meteo's JSON answers from the synthetic atmosphere and sea. Each service that
 * returns time series is a `Catalogue` of models, variables and a source of weather, which
 * `answers` turns into a request handler. The handler checks the request, `forecasts` prepares the
 * time axis and units once, and the function it returns is then run for each position. There
 * `runsAt` picks the models and members, and each run's weather is altered by what a test
 * prescribes before the variables are read from it. Invalid input throws a `Refusal` at any depth,
 * which `orRefusal` turns into a 400.
 */
import { RAD } from '../../../common/angles';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { type Air, airAt, type ModelBias, openSeaAt, type Sea } from '../atmosphere';
import { isLand } from '../coast';
import type { MadeWeather, Reply, StandIn, StandInRequest } from '../standin';

// Stand-ins for Open-Meteo: forecast, waves, ensembles, air quality and elevation.

/** A weather model. Its lows run `aheadH` hours ahead of the true weather, and are `depth` times as deep. */
interface Model extends ModelBias {
  /**
   * Reach of the forecast from 00 UTC on the run's day; later values are null. With 7.5 the data
   * ends at noon on the eighth day.
   */
  days: number;
  /** South, west, north, east of a model that covers only a part of the world. */
  area?: [number, number, number, number];
}

const BEST: Model = { aheadH: 0, depth: 1, days: 16 };
const EUROPE: Model['area'] = [29, -24, 71, 45];

/** Used where none of the requested models has data: all values are null. */
const NOTHING: Model = { aheadH: 0, depth: 1, days: Number.NEGATIVE_INFINITY };

/**
 * The first entry is the default for requests that name no model, so `best_match` must stay on
 * top. The same rule holds for the other model tables.
 */
const WEATHER_MODELS: Record<string, Model> = {
  best_match: BEST,
  ecmwf_ifs025: { aheadH: 1, depth: 1.02, days: 15 },
  ncep_gfs_seamless: { aheadH: -2, depth: 0.94, days: 16 },
  gfs_seamless: { aheadH: -2, depth: 0.94, days: 16 },
  icon_seamless: { aheadH: 2.5, depth: 1.06, days: 7.5 },
  icon_eu: { aheadH: 2, depth: 1.07, days: 5, area: EUROPE },
  meteofrance_seamless: { aheadH: 0.5, depth: 1.04, days: 4 },
  meteofrance_arome_france: { aheadH: 0.3, depth: 1.1, days: 2, area: [37.5, -12, 55.4, 16] },
  meteofrance_arpege_europe: { aheadH: 0.6, depth: 1.03, days: 4, area: [20, -32, 72, 42] },
  cmc_gem_seamless: { aheadH: -4, depth: 0.97, days: 10 },
  gem_seamless: { aheadH: -4, depth: 0.97, days: 10 },
  ukmo_seamless: { aheadH: 1.5, depth: 1, days: 7 },
};

const MARINE_MODELS: Record<string, Model> = {
  best_match: BEST,
  ecmwf_wam025: { aheadH: 1, depth: 1.02, days: 10 },
  dwd_gwam: { aheadH: 2.5, depth: 1.06, days: 7.5 },
  gwam: { aheadH: 2.5, depth: 1.06, days: 7.5 },
  ncep_gfswave025: { aheadH: -2, depth: 0.94, days: 16 },
  ncep_gfswave016: { aheadH: -2, depth: 0.95, days: 9 },
  meteofrance_wave: { aheadH: 0.5, depth: 1.04, days: 10 },
  meteofrance_currents: { aheadH: 0.5, depth: 1, days: 10 },
};

/**
 * Here the default is `icon_seamless`, as the first entry.
 */
const ENSEMBLE_MODELS: Record<string, Model> = {
  icon_seamless: { aheadH: 2.5, depth: 1.06, days: 7.5 },
  ncep_gefs_seamless: { aheadH: -2, depth: 0.94, days: 16 },
  gfs_seamless: { aheadH: -2, depth: 0.94, days: 16 },
  ecmwf_ifs025_ensemble: { aheadH: 1, depth: 1.02, days: 15 },
  ecmwf_ifs025: { aheadH: 1, depth: 1.02, days: 15 },
  ecmwf_aifs025_ensemble: { aheadH: 0, depth: 1, days: 15 },
};

/** Speed units by their names in a request, each with its label and the value of one knot. */
const SPEED_UNITS: Record<string, [string, number]> = {
  kn: ['kn', 1],
  kmh: ['km/h', 1.852],
  ms: ['m/s', 0.514444],
  mph: ['mp/h', 1.150779],
};

/**
 * How to read one variable from a state of the weather. The result is rounded to `digits` decimals
 * after any conversion of speed, and NaN becomes null.
 */
interface Variable<Source> {
  unit: string;
  digits: number;
  value(source: Source, timeMs: number, lng: number): number;
}

/**
 * Marks a variable held in knots. `forecasts` replaces it by the unit that the request chose and
 * scales the values.
 */
const SPEED = 'speed';
/** WMO weather code: 63 or 61 for rain, else 0 (clear) to 3 (overcast). */
function weatherCode({ rainMm, cloudPercent }: Air): number {
  // Rain takes precedence over cloud. Without rain, a cover of 70 % gives 2 and 90 % gives 3.
  if (rainMm > 0) return rainMm > 0.5 ? 63 : 61;
  return Math.min(3, Math.floor(cloudPercent / 30));
}
/**
 * Day lasts from 6 to 18 h of local solar time, at 15° of longitude per hour, whatever the season
 * or latitude. At 12 UTC it is 7 h at 75° W, which is day, and midnight at 180°.
 */
const isDay = (timeMs: number, lng: number) => Math.abs(((timeMs / HOUR_MS + lng / 15 + 48) % 24) - 12) < 6;

const AIR: Record<string, Variable<Air>> = {
  wind_speed_10m: { unit: SPEED, digits: 1, value: (a) => a.windKn },
  wind_gusts_10m: { unit: SPEED, digits: 1, value: (a) => a.gustKn },
  wind_direction_10m: { unit: '°', digits: 0, value: (a) => a.windFromDeg },
  pressure_msl: { unit: 'hPa', digits: 1, value: (a) => a.pressureHpa },
  temperature_2m: { unit: '°C', digits: 1, value: (a) => a.temperatureC },
  cloud_cover: { unit: '%', digits: 0, value: (a) => a.cloudPercent },
  precipitation: { unit: 'mm', digits: 1, value: (a) => a.rainMm },
  visibility: { unit: 'm', digits: 0, value: (a) => Math.max(800, 24_000 - 9_000 * a.rainMm) },
  cape: { unit: 'J/kg', digits: 0, value: (a) => 1500 * a.rainMm },
  weather_code: { unit: 'wmo code', digits: 0, value: weatherCode },
  is_day: { unit: '', digits: 0, value: (_, timeMs, lng) => (isDay(timeMs, lng) ? 1 : 0) },
};

/** Former names of variables, which are still accepted. The response uses the requested name. */
const OLD_NAMES: Record<string, string> = {
  windspeed_10m: 'wind_speed_10m',
  winddirection_10m: 'wind_direction_10m',
  windgusts_10m: 'wind_gusts_10m',
  cloudcover: 'cloud_cover',
  weathercode: 'weather_code',
};

const metres = (value: (sea: Sea) => number) => ({ unit: 'm', digits: 2, value });
const seconds = (value: (sea: Sea) => number) => ({ unit: 's', digits: 2, value });
const degrees = (value: (sea: Sea) => number) => ({ unit: '°', digits: 0, value });

const SEA: Record<string, Variable<Sea>> = {
  wave_height: metres((s) => s.waveM),
  wave_direction: degrees((s) => s.waveFromDeg),
  wave_period: seconds((s) => s.waveS),
  wave_peak_period: seconds((s) => s.waveS * 1.2),
  wind_wave_height: metres((s) => s.windWaveM),
  wind_wave_direction: degrees((s) => s.windWaveFromDeg),
  wind_wave_period: seconds((s) => s.windWaveS),
  swell_wave_height: metres((s) => s.swellM),
  swell_wave_direction: degrees((s) => s.swellFromDeg),
  swell_wave_period: seconds((s) => s.swellS),
  swell_wave_peak_period: seconds((s) => s.swellS * 1.15),
  // The standard model has no second swell: the service accepts these names, and all values are null.
  secondary_swell_wave_height: metres(() => Number.NaN),
  secondary_swell_wave_direction: degrees(() => Number.NaN),
  secondary_swell_wave_period: seconds(() => Number.NaN),
  ocean_current_velocity: { unit: SPEED, digits: 1, value: (s) => s.currentKn },
  ocean_current_direction: degrees((s) => s.currentTowardsDeg),
  sea_level_height_msl: metres((s) => s.levelM),
  sea_surface_temperature: { unit: '°C', digits: 1, value: (s) => s.temperatureC },
};

/**
 * Derived from the same `Air` as the forecast, so that `airOf` can serve both catalogues.
 */
const DUST: Record<string, Variable<Air>> = {
  pm10: { unit: 'μg/m³', digits: 1, value: (a) => 12 + a.cloudPercent / 10 },
  pm2_5: { unit: 'μg/m³', digits: 1, value: (a) => 6 + a.cloudPercent / 20 },
  dust: { unit: 'μg/m³', digits: 1, value: (a) => a.temperatureC },
  aerosol_optical_depth: { unit: '', digits: 2, value: () => 0.12 },
  uv_index: { unit: '', digits: 2, value: (_, timeMs, lng) => (isDay(timeMs, lng) ? 4 : 0) },
};

/**
 * `Source` ties the two halves together: what `at` returns is what the variables read.
 */
interface Catalogue<Source> {
  models: Record<string, Model>;
  /**
   * Called in two steps, so that costly work for a place, such as the search for the nearest sea,
   * is done once and not for each hour.
   */
  variables: Record<string, Variable<Source>>;
  /** The weather of a place. Null where the service has no data, such as waves far inland. */
  at(lat: number, lng: number): (timeMs: number, bias: ModelBias) => Source | null;
  /**
   * Limits what a request may ask for, not what has data: a model with fewer `days` fills the rest
   * with nulls.
   */
  maxDays: number;
  defaultDays: number;
  defaultSpeedUnit: string;
  /**
   * Number of runs per model, including the unperturbed one. One if left out.
   */
  members?: number;
}

class Refusal extends Error {}

/**
 * The return type `never` lets it stand after `??` and in functions that return something else.
 */
const refuse = (reason: string): never => {
  throw new Refusal(reason);
};

/**
 * Splitting an empty string would give one empty name, so absent and empty both become an empty
 * list.
 */
const list = (text: string | null) => (text ? text.split(',') : []);
const round = (value: number, digits: number) => Math.round(value * 10 ** digits) / 10 ** digits;
/**
 * Minutes precision without a zone, as in 2025-03-14T06:00. The time is UTC.
 */
const timeText = (timeMs: number) => new Date(timeMs).toISOString().slice(0, 16);

/**
 * Reads a count of days. Signs, fractions and an empty value fail the pattern and are refused like
 * a number above `max`; 0 is allowed.
 */
function days(query: URLSearchParams, name: string, fallback: number, max: number): number {
  const value = query.get(name) ?? String(fallback);
  if (!/^\d+$/.test(value) || Number(value) > max) {
    return refuse(`Parameter '${name}' is out of allowed range from 0 to ${max}`);
  }
  return Number(value);
}

/**
 * The edges belong to the area, and a model without one covers the world.
 */
function covers({ area }: Model, lat: number, lng: number): boolean {
  return !area || (lat >= area[0] && lng >= area[1] && lat <= area[2] && lng <= area[3]);
}

interface Run {
  model: Model;
  /**
   * The model's own bias plus the member's perturbation, so it differs from `model` for all
   * members but the first.
   */
  bias: ModelBias;
  /** Appended to the variable's name in the response. */
  suffix: string;
}

/**
 * The model runs that have data for a position. Names in the response contain the model's id only if several models have data.
 */
function runsAt<Source>(
  catalogue: Catalogue<Source>,
  query: URLSearchParams,
  lat: number,
  lng: number,
): Run[] {
  const ids = list(query.get('models'));
  // An unknown id is refused here, before the areas are compared, so it fails for any position.
  const models = (ids.length > 0 ? ids : Object.keys(catalogue.models).slice(0, 1)).map((id) => ({
    id,
    model: catalogue.models[id] ?? refuse(`Cannot initialize MultiDomains from invalid String value ${id}.`),
  }));
  const covering = models.filter(({ model }) => covers(model, lat, lng));
  // One run that ends before any time keeps the requested names in the response, filled with
  // nulls.
  if (covering.length === 0) return [{ model: NOTHING, bias: NOTHING, suffix: '' }];
  // Member 0 is the model itself, since both sines are 0, and has no member suffix. Member 1 runs
  // about 2.03 h further ahead and is 0.084 deeper. With two covering models its names end like
  // `_member01_gfs_seamless`. The count is of covering models: if two are requested and one lacks
  // the place, the id is left out.
  return covering.flatMap(({ id, model }) =>
    Array.from({ length: catalogue.members ?? 1 }, (_, member) => ({
      model,
      bias: {
        aheadH: model.aheadH + 3 * Math.sin(member * 2.4),
        depth: model.depth + 0.1 * Math.sin(member),
      },
      suffix:
        (member > 0 ? `_member${String(member).padStart(2, '0')}` : '') +
        (covering.length > 1 ? `_${id}` : ''),
    })),
  );
}

/** Whether a value is left out. Pseudo-random, but always the same for an hour and a variable. */
const isGap = (share: number, timeMs: number, name: string) =>
  share > 0 && Math.abs(Math.sin((timeMs / HOUR_MS) * 78.233 + name.length) * 43758.5453) % 1 < share;

/** Returns a function that replaces values of a place's weather by those that a test prescribes for the time. */
function madeWeather({ weather = [] }: StandInRequest, lat: number, lng: number) {
  // Prescribed hours count from the moment of the request, not from midnight.
  const now = Date.now();
  const here = weather.flatMap(({ area = [-90, -180, 90, 180], hours, values }: MadeWeather) => {
    const [south, west, north, east] = area;
    if (lat < south || lat > north || lng < west || lng > east) return [];
    const [from, to] = hours ?? [Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY];
    // A sea of which only the height is prescribed is all swell: the day's own waves could be higher than the whole.
    const isSwell = values.waveM !== undefined;
    // `values` comes last, so a swell or wind wave that is prescribed explicitly still wins over
    // these defaults.
    return { from, to, values: isSwell ? { swellM: values.waveM, windWaveM: 0, ...values } : values };
  });
  // Changes the given object itself, so the source must be one that nothing else keeps. Both ends
  // of the hours are included, and where entries overlap the later one wins.
  return <Source extends object>(source: Source, timeMs: number): Source => {
    const hour = (timeMs - now) / HOUR_MS;
    for (const { from, to, values } of here) if (hour >= from && hour <= to) Object.assign(source, values);
    return source;
  };
}

/** Returns the forecast for a place, by latitude and longitude. */
function forecasts<Source extends object>(catalogue: Catalogue<Source>, request: StandInRequest) {
  // Everything that doesn't depend on the position is read and checked here, once per request.
  const { query } = request;
  // Midnight UTC at the start of the run's day. `runDaysAgo` moves the whole window back, and with
  // it the end of each model's data.
  const today = (Math.floor(Date.now() / DAY_MS) - (request.runDaysAgo ?? 0)) * DAY_MS;
  const start = today - days(query, 'past_days', 0, 92) * DAY_MS;
  const end = today + days(query, 'forecast_days', catalogue.defaultDays, catalogue.maxDays) * DAY_MS;
  // Hourly from `start`, without `end` itself: one past day and seven forecast days give 192
  // times.
  const times = Array.from({ length: (end - start) / HOUR_MS }, (_, hour) => start + hour * HOUR_MS);
  const timeTexts = times.map(timeText);
  const [speedUnit, perKnot] =
    SPEED_UNITS[query.get('wind_speed_unit') ?? catalogue.defaultSpeedUnit] ??
    refuse(`Invalid wind_speed_unit ${query.get('wind_speed_unit')}`);

  const hourly = list(query.get('hourly'));
  const current = list(query.get('current'));
  // Rounded down to a quarter of an hour: 10:52 becomes 10:45.
  const now = Math.floor(Date.now() / (HOUR_MS / 4)) * (HOUR_MS / 4);

  return (lat: number, lng: number) => {
    const runs = runsAt(catalogue, query, lat, lng);
    const sourceAt = catalogue.at(lat, lng);
    const withMade = madeWeather(request, lat, lng);
    // Serves both the hourly series and the current values, which are a series with a single time.
    // Its `times` hides the outer one.
    const block = (names: string[], times: number[]) => {
      const units: Record<string, string> = { time: 'iso8601' };
      const values: Record<string, (number | null)[]> = {};
      const columns = names.map((name) => {
        const currentName = OLD_NAMES[name] ?? name;
        // Only a name that none of the three tables knows is an error.
        if (!(currentName in AIR || currentName in SEA || currentName in DUST)) {
          refuse(`Cannot initialize VariableHourly from invalid String value ${name}.`);
        }
        // A variable of one of the other Open-Meteo services isn't an error: all its values are null.
        const column = catalogue.variables[currentName];
        // The word is meant literally: it is the unit reported for a variable that this catalogue
        // lacks.
        const ownUnit = column?.unit ?? 'undefined';
        const unit = ownUnit === SPEED ? speedUnit : ownUnit;
        return { name, column, unit, factor: ownUnit === SPEED ? perKnot : 1 };
      });
      for (const { model, bias, suffix } of runs) {
        // The weather is computed once per time and run, then shared by all columns.
        const sources = times.map((timeMs) => {
          // The last moment of the model's reach still has data. For `NOTHING` the limit is minus
          // infinity, so each time lies beyond it.
          const source = timeMs > today + model.days * DAY_MS ? null : sourceAt(timeMs, bias);
          return source && withMade(source, timeMs);
        });
        // Keys use the name as requested, old or new, followed by the run's suffix.
        for (const { name, column, unit, factor } of columns) {
          units[name + suffix] = unit;
          values[name + suffix] = sources.map((source, i) => {
            const timeMs = times[i] as number;
            // The gap depends on the hour and the bare name, so a variable is missing in all
            // models and members at once.
            if (!source || !column || isGap(request.gaps, timeMs, name)) return null;
            const value = column.value(source, timeMs, lng);
            // Converted first, then rounded: 10 kn becomes 18.5 km/h. NaN marks a value that the
            // source can't give.
            return Number.isNaN(value) ? null : round(value * factor, column.digits);
          });
        }
      }
      return { units, values };
    };

    const hours = block(hourly, times);
    const moment = block(current, [now]);
    // The position is snapped to sixteenths of a degree, so 48.39 comes back as 48.375 and can't
    // be compared exactly with the request. Spreading `false` adds nothing, so the current and
    // hourly parts appear only if requested.
    return {
      latitude: round(Math.round(lat * 16) / 16, 6),
      longitude: round(Math.round(lng * 16) / 16, 6),
      generationtime_ms: 0.2,
      utc_offset_seconds: 0,
      timezone: 'GMT',
      timezone_abbreviation: 'GMT',
      elevation: 0,
      ...(current.length > 0 && {
        current_units: { time: 'iso8601', interval: 'seconds', ...moment.units },
        current: {
          time: timeText(now),
          interval: 900,
          ...Object.fromEntries(Object.entries(moment.values).map(([name, [value]]) => [name, value])),
        },
      }),
      ...(hourly.length > 0 && {
        hourly_units: hours.units,
        hourly: { time: timeTexts, ...hours.values },
      }),
    };
  };
}

/** Reads the positions of a request. */
function points(query: URLSearchParams, max: number): [number, number][] {
  // Latitudes and longitudes are paired by their order in the two lists.
  const [lats, lngs] = [list(query.get('latitude')), list(query.get('longitude'))];
  if (lats.length !== lngs.length || lats.length === 0) {
    return refuse('Parameter latitude and longitude must have the same number of elements');
  }
  if (lats.length > max) return refuse(`Only up to ${max} coordinates can be requested at once`);
  return lats.map((lat, i) => {
    const [y, x] = [Number(lat), Number(lngs[i])];
    // Negated so that text which isn't a number is refused as well.
    if (!(Math.abs(y) <= 90)) refuse(`Latitude must be in range of -90 to 90°. Given: ${lat}.`);
    if (!(Math.abs(x) <= 180)) refuse(`Longitude must be in range of -180 to 180°. Given: ${lngs[i]}.`);
    return [y, x];
  });
}

/** Turns a thrown `Refusal` into the service's error response. */
function orRefusal(answer: () => object): Reply {
  try {
    return { body: answer() };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return { status: 400, body: { error: true, reason: error.message } };
  }
}

/** A stand-in's `answer` for one of the service's catalogues. */
function answers<Source extends object>(path: string, catalogue: Catalogue<Source>): StandIn['answer'] {
  // The checks run from the path to the zone and the positions before any weather is computed.
  return (request) =>
    orRefusal(() => {
      if (request.path !== path) return refuse('Not Found');
      const zone = request.query.get('timezone') ?? 'GMT';
      if (!['GMT', 'UTC'].includes(zone)) refuse(`The stand-in has no time zone but UTC. Given: ${zone}.`);
      const places = points(request.query, 1000);
      const forecast = forecasts(catalogue, request);
      // The first place carries no `location_id`; the second has 1, the third 2.
      const answer = places.map((place, i) => ({ ...forecast(...place), ...(i > 0 && { location_id: i }) }));
      // A single position is answered by a bare object, several by an array in the order of the
      // request.
      return answer.length === 1 ? (answer[0] as object) : answer;
    });
}

const airOf = (lat: number, lng: number) => (timeMs: number, bias: ModelBias) =>
  airAt(lat, lng, timeMs, bias);

export const openMeteo: StandIn = {
  answer: answers('/v1/forecast', {
    models: WEATHER_MODELS,
    variables: AIR,
    at: airOf,
    maxDays: 16,
    defaultDays: 7,
    defaultSpeedUnit: 'kmh',
  }),
};

/** Heights of up to 100 points in metres; the sea is always 0. */
export const openMeteoElevation: StandIn = {
  // Land lies between 10 and 110 m, so a height of 0 can only mean sea.
  answer: ({ query }) =>
    orRefusal(() => ({
      elevation: points(query, 100).map(([lat, lng]) =>
        isLand(lat, lng) ? round(60 + 50 * Math.sin(lat * 40) * Math.cos(lng * 40), 0) : 0,
      ),
    })),
};

/** How far the marine service looks for the sea, in steps of a twentieth of a degree. Farther inland it has no values. */
const SEA_STEPS = 10;

/**
 * Results by exact position, kept as long as the process runs. Null records that a search found no
 * sea, whereas a missing entry means that none was made.
 */
const nearestSeas = new Map<string, [lat: number, lng: number] | null>();

/** The sea nearest to a place, as for a berth behind the coastline; null far inland. */
function nearestSea(lat: number, lng: number): [lat: number, lng: number] | null {
  // A place at sea is its own answer and needs no entry in the cache.
  if (!isLand(lat, lng)) return [lat, lng];
  const key = `${lat} ${lng}`;
  const known = nearestSeas.get(key);
  if (known !== undefined) return known;
  // 21 offsets from -0.5 to 0.5, used for both axes, which makes 441 candidates.
  const steps = Array.from({ length: 2 * SEA_STEPS + 1 }, (_, i) => (i - SEA_STEPS) / 20);
  // Degrees of longitude shrink towards the poles, so the offset is widened to keep the steps
  // equal in length: at 60° N, 0.05 becomes 0.1. `far` uses the offset before widening, and so
  // compares true distances.
  const nearby = steps.flatMap((y) =>
    steps.map((x) => ({ y, x: x / Math.cos(lat * RAD), far: y * y + x * x })),
  );
  // `find` takes the first candidate at sea, which is the nearest only because of this order.
  nearby.sort((a, b) => a.far - b.far);
  const sea = nearby.find(({ y, x }) => !isLand(lat + y, lng + x));
  const found: [number, number] | null = sea ? [lat + sea.y, lng + sea.x] : null;
  nearestSeas.set(key, found);
  return found;
}

export const openMeteoMarine: StandIn = {
  answer: answers('/v1/marine', {
    models: MARINE_MODELS,
    variables: SEA,
    // The waves are those of the sea that was found, while the response still reports the
    // requested place. Without a sea, each time gives null.
    at(lat, lng) {
      const sea = nearestSea(lat, lng);
      return (timeMs, bias) => sea && openSeaAt(...sea, timeMs, bias);
    },
    maxDays: 16,
    defaultDays: 7,
    defaultSpeedUnit: 'kmh',
  }),
};

/**
 * The 31 members are the unperturbed run and `_member01` to `_member30`. Up to 36 days may be
 * requested, but no model here reaches beyond 16, so the rest is null.
 */
export const openMeteoEnsemble: StandIn = {
  answer: answers('/v1/ensemble', {
    models: ENSEMBLE_MODELS,
    variables: AIR,
    at: airOf,
    maxDays: 36,
    defaultDays: 7,
    defaultSpeedUnit: 'kmh',
    members: 31,
  }),
};

/**
 * The model reaches farther than the seven days that may be requested, so no series is cut short
 * by its end.
 */
export const openMeteoAirQuality: StandIn = {
  answer: answers('/v1/air-quality', {
    models: { best_match: BEST },
    variables: DUST,
    at: airOf,
    maxDays: 7,
    defaultDays: 5,
    defaultSpeedUnit: 'kmh',
  }),
};
