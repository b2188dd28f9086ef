import type { LatLng } from '../../../common/sphere';
import { fetchPointForecast } from '../../core/net/pointForecast';
import { resolveCurrentAt } from '../../ocean/currents/currentSources';
import { realBoat } from '../../onboard/ship/openBoat';
import { isUnderEngine } from '../../onboard/signalk/isUnderEngine';
import { presentMovement } from '../../onboard/signalk/readingAge';
import { ifKnown, msToKnots } from '../../onboard/signalk/units';
import { useSignalK } from '../../onboard/signalk/useSignalK';
import { onHandForWarnings, weatherAt } from '../../weather/at/weatherAt';
import { weatherOnHand } from '../../weather/at/weatherOnHand';
import { newId } from '../newId';
import { appendLogEntry, type LogEntry } from './logbook';
import { loggedPosition } from './loggedPosition';
import { measuredWeather, type Weather } from './measuredWeather';

/** An entry waits no longer for its forecast. */
const PATIENCE_MS = 10_000;

type Water = Pick<LogEntry, 'currentSpeed' | 'currentDir' | 'waveHeight' | 'wavePeriod' | 'waveDirection'>;

const onHandAt = (at: LatLng, now: number) => weatherAt(onHandForWarnings(weatherOnHand(), now), at, now);

/** Current and sea, which no boat measures: the polar is learned without them. What is unknown is left out. */
function waterAt(at: LatLng, now: number): Water {
  const current = resolveCurrentAt(onHandForWarnings(weatherOnHand(), now), at, now);
  const sea = onHandAt(at, now).sea?.value;
  return {
    ...(current && { currentSpeed: current.velocity, currentDir: current.direction }),
    ...(sea && {
      waveHeight: sea.height,
      wavePeriod: sea.period,
      waveDirection: sea.direction,
    }),
  };
}

/** With what the boat doesn't measure taken from the forecast for this hour. */
async function withForecast(weather: Weather, at: LatLng, now: number, patienceMs: number): Promise<Weather> {
  if (weather.windSpeed !== null && weather.pressure !== null && onHandAt(at, now).sea) return weather;
  const tooLong = new Promise((end) => setTimeout(end, patienceMs));
  await Promise.race([fetchPointForecast(at.lat, at.lng), tooLong]).catch(() => {});
  const { wind, pressure } = onHandAt(at, now);
  const filled: Weather =
    weather.pressure === null && pressure
      ? { ...weather, pressure: pressure.value, pressureFrom: 'forecast' }
      : weather;
  if (weather.windSpeed !== null || !wind) return filled;
  return { ...filled, windSpeed: wind.value.speed, windDir: wind.value.direction, windFrom: 'forecast' };
}

/** Writes down where the real boat is and how it goes; null while nobody knows where it is. */
export async function recordLogEntry(sessionId?: string, patienceMs = PATIENCE_MS): Promise<LogEntry | null> {
  const now = Date.now();
  const boat = realBoat();
  const position = loggedPosition(now);
  if (!boat || !position) return null;
  const { data } = useSignalK.getState();
  const { depth, ...weather } = measuredWeather(data, now);
  const { lat, lng, source } = position;
  const isByInstruments = source === 'instruments';
  const throughWater = data && presentMovement(data.navigation, data.seenAt, now).speedThroughWater;
  const entry: LogEntry = {
    id: newId('log', now),
    timestamp: new Date(now).toISOString(),
    lat,
    lng,
    // A receiver without a compass calls the course its heading.
    heading: boat.heading ?? (isByInstruments ? null : boat.course),
    speedKts: boat.speed,
    // No fault of a forecast costs an entry.
    ...(await withForecast(weather, position, now, patienceMs).catch(() => weather)),
    ...waterAt(position, now),
    ...(data?.connected && { speedThroughWater: ifKnown(throughWater, msToKnots) }),
    ...(data && isUnderEngine(data, now) && { isUnderEngine: true }),
    note: '',
    ...(sessionId && { sessionId }),
    source: isByInstruments ? 'signalk' : 'gps',
    depth: isByInstruments ? depth : null,
  };
  await appendLogEntry(entry);
  return entry;
}
