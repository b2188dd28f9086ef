import * as v from 'valibot';
import { newId } from '../newId';
import { appendLogEntry, type LogEntry } from './logbook';

/** A ship that the camera has detected and that sends no AIS. */
interface DarkVessel {
  id: string;
  /** True bearing in degrees. */
  bearing: number;
}

const MAX_REMEMBERED = 100;
/** Ids of the ships logged last, oldest first. One set for the whole program. */
const loggedDarkVesselIds = new Set<string>();

/** Logs a detected ship with the boat's position. Does nothing if the ship is already logged. */
export async function logDarkVessel({ id, bearing }: DarkVessel, lat: number, lng: number): Promise<void> {
  if (loggedDarkVesselIds.has(id)) return;
  loggedDarkVesselIds.add(id);
  const [oldest = ''] = loggedDarkVesselIds;
  if (loggedDarkVesselIds.size > MAX_REMEMBERED) loggedDarkVesselIds.delete(oldest);
  const now = Date.now();
  await appendLogEntry({
    id: newId('dark-vessel', now),
    timestamp: new Date(now).toISOString(),
    lat,
    lng,
    heading: null,
    speedKts: null,
    windSpeed: null,
    windDir: null,
    pressure: null,
    note: JSON.stringify({ className: 'unknown', bearing, distance: null }),
    source: 'ship-detection',
  });
}

const Note = v.pipe(v.string(), v.parseJson(), v.object({ bearing: v.number() }));

/** Returns the bearing of a logged ship; null for any other entry. */
export function darkVesselBearing({ source, note }: LogEntry): number | null {
  const read = source === 'ship-detection' ? v.safeParse(Note, note) : null;
  return read?.success ? read.output.bearing : null;
}
