import type { LatLng } from '../../../common/sphere';
import { fetchPointForecast } from '../../core/net/pointForecast';
import { resolveCurrentAt } from '../../ocean/currents/currentSources';
import { realBoat } from '../../onboard/ship/openBoat';
import { isUnderEngine } from '../../onboard/signalk/isUnderEngine';
import { currentMovement } from '../../onboard/signalk/readingAge';
import { ifKnown, msToKnots } from '../../onboard/signalk/units';
import { useSignalK } from '../../onboard/signalk/useSignalK';
import { getLoadedWeather } from '../../weather/at/getLoadedWeather';
import { loadedWeatherForWarnings, weatherAt } from '../../weather/at/weatherAt';
import { newId } from '../newId';
import { appendLogEntry, type LogEntry } from './logbook';
import { loggedPosition, reckonedPosition } from './loggedPosition';
import { measuredWeather, type Weather } from './measuredWeather';

/** Timeout of the forecast that fills gaps in an entry. */
const FORECAST_TIMEOUT_MS = 10_000;

type Water = Pick<LogEntry, 'currentSpeed' | 'currentDir' | 'waveHeight' | 'wavePeriod' | 'waveDirection'>;

const loadedWeatherAt = (position: LatLng, now: number) =>
  weatherAt(loadedWeatherForWarnings(getLoadedWeather(), now), position, now);

/** Returns the predicted current and waves. They are needed to learn the boat's polar, and no boat measures them. */
function waterAt(position: LatLng, now: number): Water {
  const current = resolveCurrentAt(loadedWeatherForWarnings(getLoadedWeather(), now), position, now);
  const sea = loadedWeatherAt(position, now).sea?.value;
  return {
    ...(current && { currentSpeed: current.velocity, currentDir: current.direction }),
    ...(sea && {
      waveHeight: sea.height,
      wavePeriod: sea.period,
      waveDirection: sea.direction,
    }),
  };
}

/**
 * Fills in wind and pressure from the forecast where the boat doesn't measure them. Fetches the forecast first if
 * necessary; `waterAt` then uses it too.
 */
async function withForecast(
  weather: Weather,
  position: LatLng,
  now: number,
  timeoutMs: number,
): Promise<Weather> {
  if (weather.windSpeed !== null && weather.pressure !== null && loadedWeatherAt(position, now).sea)
    return weather;
  const timeout = new Promise((end) => setTimeout(end, timeoutMs));
  await Promise.race([fetchPointForecast(position.lat, position.lng), timeout]).catch(() => {});
  const { wind, pressure } = loadedWeatherAt(position, now);
  const withPressure: Weather =
    weather.pressure === null && pressure
      ? { ...weather, pressure: pressure.value, pressureFrom: 'forecast' }
      : weather;
  if (weather.windSpeed !== null || !wind) return withPressure;
  return {
    ...withPressure,
    windSpeed: wind.value.speed,
    windDir: wind.value.direction,
    windFrom: 'forecast',
  };
}

/**
 * Logs the real boat's position, movement and weather. Without a fix the position is by dead reckoning. Returns null if nothing
 * is known of it.
 */
export async function recordLogEntry(
  sessionId?: string,
  timeoutMs = FORECAST_TIMEOUT_MS,
): Promise<LogEntry | null> {
  const now = Date.now();
  const boat = realBoat();
  const fix = loggedPosition(now);
  const reckoned = fix ? null : reckonedPosition(now);
  const position = fix ?? reckoned;
  if (!boat || !position) return null;
  const { data } = useSignalK.getState();
  const { depth, ...weather } = measuredWeather(data, now);
  const { lat, lng } = position;
  const isByDevice = fix?.source === 'device';
  const throughWater = data && currentMovement(data.navigation, data.seenAt, now).speedThroughWater;
  const entry: LogEntry = {
    id: newId('log', now),
    timestamp: new Date(now).toISOString(),
    lat,
    lng,
    // Without instruments the heading is unknown, and the course over ground is logged in its place.
    heading: boat.heading ?? (isByDevice ? boat.course : null),
    speedKts: boat.speed,
    // The entry is written even if the forecast fails.
    ...(await withForecast(weather, position, now, timeoutMs).catch(() => weather)),
    ...waterAt(position, now),
    ...(data?.connected && { speedThroughWater: ifKnown(throughWater, msToKnots) }),
    ...(data && isUnderEngine(data, now) && { isUnderEngine: true }),
    note: '',
    ...(sessionId && { sessionId }),
    source: isByDevice ? 'gps' : 'signalk',
    ...reckoned,
    depth: isByDevice ? null : depth,
  };
  await appendLogEntry(entry);
  return entry;
}
