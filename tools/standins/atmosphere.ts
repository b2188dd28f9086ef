import { directionOf, RAD } from '../../common/angles';
import { foldLongitude } from '../../common/sphere';
import { KNOTS_PER_MPS } from '../../common/units';
import { HOUR_MS } from '../../common/utcTime';
import { isLand } from './coast';

/**
 * Synthetic weather for any position and time: the global wind belts, with a chain of lows in each hemisphere that travels
 * east. It is smooth and deterministic.
 */

/**
 * Each run of the stand-ins begins with the weather of the same day, whatever the date is, so that tests pass on any day of the
 * year.
 */
const FIRST_DAY_MS = Date.UTC(2026, 11, 26, 11);
const START_MS = Math.floor(Date.now() / HOUR_MS) * HOUR_MS;
const weatherTimeMs = (timeMs: number) => FIRST_DAY_MS + timeMs - START_MS;

const LOWS = 5;
const LOW_SPEED_DEG_A_DAY = 11;

/** Bias of a weather model: its lows run ahead or behind, and are deeper or flatter. */
export interface ModelBias {
  /** Hours by which its lows are ahead; negative if they are behind. */
  aheadH: number;
  /** Factor by which its lows are deeper. */
  depth: number;
}

/** A pseudo-random number from -1 to 1, always the same for a value. */
const pseudoRandom = (value: number) => Math.sin(value * 12.9898);

interface Low {
  lat: number;
  lng: number;
  cosLat: number;
  hpa: number;
}

/** Cache of `lowsAt`: a forecast asks for the same hours at each of its places. */
const lows = new Map<number, readonly Low[]>();
const MAX_CACHED_LOWS = 50_000;

/** The lows of a hemisphere (-1 for the southern one), by the days since the weather began. */
function lowsAt(days: number, hemisphere: number): readonly Low[] {
  const key = days * hemisphere;
  const cached = lows.get(key);
  if (cached) return cached;
  const found = Array.from({ length: LOWS }, (_, low) => {
    const lat = hemisphere * (52 + 6 * Math.sin(days / 3 + low * 2));
    return {
      lat,
      lng: days * LOW_SPEED_DEG_A_DAY + (low * 360) / LOWS + (hemisphere < 0 ? 30 : 0),
      cosLat: Math.cos(lat * RAD),
      hpa: 24 + 9 * pseudoRandom(low + hemisphere),
    };
  });
  if (lows.size >= MAX_CACHED_LOWS) lows.clear();
  lows.set(key, found);
  return found;
}

function pressureAt(lat: number, lng: number, timeMs: number, { aheadH, depth }: ModelBias): number {
  const days = weatherTimeMs(timeMs) / (24 * HOUR_MS) + aheadH / 24;
  let pressure = 1011 + 10 * Math.sin(2 * Math.abs(lat) * RAD * 1.4) - 16 * Math.sin(lat * RAD) ** 8;
  pressure += 1.5 * Math.sin((lng + 25 * days) * 12 * RAD) * Math.cos(lat * 9 * RAD); // a ripple in the trades
  for (const low of lowsAt(days, lat < 0 ? -1 : 1)) {
    const distance = Math.hypot(lat - low.lat, foldLongitude(lng - low.lng) * low.cosLat);
    pressure -= depth * low.hpa * Math.exp(-((distance / 8.5) ** 2));
  }
  return pressure;
}

export interface Air {
  pressureHpa: number;
  windKn: number;
  windFromDeg: number;
  gustKn: number;
  cloudPercent: number;
  rainMm: number;
  temperatureC: number;
}

export function airAt(
  lat: number,
  lng: number,
  timeMs: number,
  bias: ModelBias = { aheadH: 0, depth: 1 },
): Air {
  const pressureHpa = pressureAt(lat, lng, timeMs, bias);
  const step = 0.25;
  const metres = 2 * step * 111_195;
  const slope = (a: number, b: number) => ((a - b) * 100) / metres;
  const north = slope(pressureAt(lat + step, lng, timeMs, bias), pressureAt(lat - step, lng, timeMs, bias));
  const east =
    slope(pressureAt(lat, lng + step, timeMs, bias), pressureAt(lat, lng - step, timeMs, bias)) /
    Math.max(0.2, Math.cos(lat * RAD));
  const coriolis = Math.max(2 * 7.292e-5 * Math.sin(Math.abs(lat) * RAD), 3.5e-5) * (lat < 0 ? -1 : 1);
  // Geostrophic wind, slowed by friction and turned 20 degrees towards the low.
  const [u, v] = [(-north / (1.2 * coriolis)) * 0.72, (east / (1.2 * coriolis)) * 0.72];
  const towards = Math.atan2(u, v) / RAD - 20 * Math.sign(coriolis);
  const windKn = Math.hypot(u, v) * KNOTS_PER_MPS;
  const wet = Math.max(0, (1012 - pressureHpa) / 30);
  const hour = (timeMs / HOUR_MS + lng / 15) % 24;
  return {
    pressureHpa,
    windKn,
    windFromDeg: (towards + 540) % 360,
    gustKn: windKn * (1.25 + 0.15 * Math.min(1, wet)),
    cloudPercent: Math.min(100, 25 + 110 * wet),
    rainMm: Math.max(0, wet - 0.35) * 4,
    temperatureC: 28 - 0.006 * lat * lat - 3 * wet + 2 * Math.sin(((hour - 9) / 12) * Math.PI),
  };
}

export interface Sea {
  windWaveM: number;
  windWaveS: number;
  windWaveFromDeg: number;
  swellM: number;
  swellS: number;
  swellFromDeg: number;
  waveM: number;
  waveS: number;
  waveFromDeg: number;
  currentKn: number;
  currentTowardsDeg: number;
  levelM: number;
  temperatureC: number;
}

/** State of the sea; null on land. */
export const seaAt = (lat: number, lng: number, timeMs: number): Sea | null =>
  isLand(lat, lng) ? null : openSeaAt(lat, lng, timeMs);

/** State of the sea at a place that isn't on land. */
export function openSeaAt(lat: number, lng: number, timeMs: number, bias?: ModelBias): Sea {
  const air = airAt(lat, lng, timeMs, bias);
  const seaMs = weatherTimeMs(timeMs);
  const windWaveM = Math.min(14, 0.0048 * air.windKn ** 2);
  const swellM =
    0.6 + 2.2 * Math.sin(Math.min(90, Math.abs(lat) * 1.6) * RAD) + 0.4 * Math.sin(seaMs / (31 * HOUR_MS));
  const swellFromDeg = (lat < 0 ? 240 : 295) + 15 * Math.sin(seaMs / (50 * HOUR_MS));
  const tide = (seaMs / (12.42 * HOUR_MS)) * 2 * Math.PI + lng * RAD * 2;
  const set = { east: 0.3 * Math.cos(lat * RAD * 6) + 0.5 * Math.cos(tide), north: 0.5 * Math.sin(tide) };
  const windSea = windWaveM > swellM;
  return {
    windWaveM,
    windWaveS: 2 + 3.2 * Math.sqrt(windWaveM),
    windWaveFromDeg: air.windFromDeg,
    swellM,
    swellS: 9 + 1.5 * swellM,
    swellFromDeg,
    waveM: Math.hypot(windWaveM, swellM),
    waveS: windSea ? 2 + 3.2 * Math.sqrt(windWaveM) : 9 + 1.5 * swellM,
    waveFromDeg: windSea ? air.windFromDeg : swellFromDeg,
    currentKn: Math.hypot(set.east, set.north),
    currentTowardsDeg: directionOf(set.east, set.north),
    levelM: 1.4 * Math.sin(tide),
    temperatureC: Math.max(-1.5, 28 - 0.0065 * lat * lat),
  };
}
