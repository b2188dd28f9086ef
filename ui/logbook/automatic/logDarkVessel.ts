import * as v from 'valibot';
import { newId } from '../newId';
import { appendLogEntry, type LogEntry } from './logbook';

/** A ship that the camera sees, and no transponder tells of. */
interface DarkVessel {
  id: string;
  /** Degrees true. */
  bearing: number;
}

const REMEMBERED = 100;
/** The last ones that were written, the oldest first. */
const loggedDarkVesselIds = new Set<string>();

/** Writes each of them down once, from where the boat saw it. Its kind and distance stay unknown. */
export async function logDarkVessel({ id, bearing }: DarkVessel, lat: number, lng: number): Promise<void> {
  if (loggedDarkVesselIds.has(id)) return;
  loggedDarkVesselIds.add(id);
  const [oldest = ''] = loggedDarkVesselIds;
  if (loggedDarkVesselIds.size > REMEMBERED) loggedDarkVesselIds.delete(oldest);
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

/** Where an entry's ship was seen; null for an entry of another kind. */
export function darkVesselBearing({ source, note }: LogEntry): number | null {
  const read = source === 'ship-detection' ? v.safeParse(Note, note) : null;
  return read?.success ? read.output.bearing : null;
}
