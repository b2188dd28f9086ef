import * as v from 'valibot';
import { compass16 } from '../../../common/compass';
import { degreesMinutesSeconds } from '../../core/map/coordinates';
import { VesselInfo } from '../../onboard/ship/vesselInfo';
import { newId } from '../newId';

/** Stored ids of the choices in the entry form, in their order there. */
export const OFFICIAL_LOG_VISIBILITY_VALUES = ['good', 'moderate', 'poor', 'fog'] as const;
export const OFFICIAL_LOG_WATCH_IDS = ['A', 'B', 'C', 'D'] as const;
export const OFFICIAL_LOG_SAIL_CONFIGS = [
  'motor',
  'full-sail',
  'reefed-1',
  'reefed-2',
  'reefed-3',
  'storm-jib',
  'bare-poles',
  'motosail',
  'spinnaker',
  'gennaker',
  'other',
] as const;
export const OFFICIAL_LOG_EVENT_TYPES = [
  'departure',
  'arrival',
  'watch-change',
  'sail-change',
  'weather-change',
  'man-overboard',
  'equipment-failure',
  'sighting',
  'anchoring',
  'fueling',
  'customs',
  'incident',
  'observation',
] as const;

const nullableNumber = v.fallback(v.nullable(v.number()), null);
const text = v.fallback(v.string(), '');

const entryFacts = {
  /** ISO 8601, UTC. */
  timestamp: v.string(),
  lat: nullableNumber,
  lng: nullableNumber,
  /** True for a position by dead reckoning. */
  isReckoned: v.fallback(v.optional(v.boolean()), undefined),
  headingTrue: nullableNumber,
  headingCompass: nullableNumber,
  sogKts: nullableNumber,
  stwKts: nullableNumber,
  windSpeedKts: nullableNumber,
  /** Direction that the wind comes from, in degrees. */
  windDir: nullableNumber,
  beaufort: nullableNumber,
  /** Douglas sea scale, 0 to 9. */
  seaState: nullableNumber,
  visibility: v.fallback(v.nullable(v.picklist(OFFICIAL_LOG_VISIBILITY_VALUES)), null),
  pressureHpa: nullableNumber,
  tempC: nullableNumber,
  sailPlan: v.fallback(v.picklist(OFFICIAL_LOG_SAIL_CONFIGS), 'other'),
  engineHours: nullableNumber,
  /** Percent. */
  fuelLevel: nullableNumber,
  depthM: nullableNumber,
  watch: v.fallback(v.nullable(v.picklist(OFFICIAL_LOG_WATCH_IDS)), null),
  watchLeader: text,
  event: v.fallback(v.nullable(v.picklist(OFFICIAL_LOG_EVENT_TYPES)), null),
  notes: text,
  /** Nautical miles. */
  logMileage: nullableNumber,
  /** True for a watch that is only planned, false once the crew has corrected it. Absent in all other entries. */
  isPlanned: v.fallback(v.optional(v.boolean()), undefined),
};

/** Earlier versions, which corrections have replaced, oldest first. */
const earlier = <Facts extends v.ObjectEntries>(facts: Facts) =>
  v.fallback(v.array(v.object({ ...facts, correctedAt: v.string() })), []);

/** An entry of the official logbook. Null means unknown. */
export const OfficialLogEntry = v.object({ id: v.string(), ...entryFacts, earlier: earlier(entryFacts) });
export type OfficialLogEntry = v.InferOutput<typeof OfficialLogEntry>;
/** What the crew writes in an entry and can correct. */
export type EntryFacts = Omit<OfficialLogEntry, 'id' | 'earlier'>;

/** An entry with its number in the order of writing, so that an undone deletion restores that order. */
export interface WrittenEntry extends OfficialLogEntry {
  place: number;
}

/** What the crew writes about a voyage. The code calls a voyage a "davivu" or a session. */
const davivuFacts = {
  /** The boat and crew when the voyage began. */
  vesselInfo: VesselInfo,
  departurePort: text,
  /** "2026-12-20" */
  departureDate: text,
  /** Both empty until the voyage is closed. */
  arrivalPort: text,
  arrivalDate: text,
};

/** A voyage without its entries, as stored. */
export const OfficialLogHead = v.object({
  id: v.string(),
  ...davivuFacts,
  createdAt: v.string(),
  earlier: earlier(davivuFacts),
});
/** What the crew writes about a voyage as a whole and can correct: ports, dates and boat. */
export type DavivuFacts = Omit<v.InferOutput<typeof OfficialLogHead>, 'id' | 'createdAt' | 'earlier'>;

export interface OfficialLogSession extends v.InferOutput<typeof OfficialLogHead> {
  /** In the order in which they were written; planned entries are sorted in by their time. */
  entries: readonly WrittenEntry[];
}

/** Returns the newest entry that isn't planned. */
export const lastWritten = ({ entries }: Pick<OfficialLogSession, 'entries'>) =>
  entries.findLast(({ isPlanned }) => !isPlanned);

/** Sorts entries as they were written, but puts each that is or was planned before the first entry with a later time. */
export function inLogOrder(entries: readonly WrittenEntry[]): WrittenEntry[] {
  const byPlace = entries.toSorted((a, b) => a.place - b.place);
  const ordered = byPlace.filter(({ isPlanned }) => isPlanned === undefined);
  for (const entry of byPlace.filter(({ isPlanned }) => isPlanned !== undefined)) {
    const later = ordered.findIndex(({ timestamp }) => timestamp > entry.timestamp);
    ordered.splice(later < 0 ? ordered.length : later, 0, entry);
  }
  return ordered;
}

/** The values that a new entry copies from the previous one. */
export type OfficialLogPrefill = Pick<
  OfficialLogEntry,
  'sailPlan' | 'engineHours' | 'fuelLevel' | 'watch' | 'watchLeader'
>;

/** Returns a new entry without storing it. Latitude and longitude are null if the position is unknown. */
export function createOfficialLogEntry(
  now: number,
  lat: number | null,
  lng: number | null,
  previous?: OfficialLogPrefill,
): OfficialLogEntry {
  return {
    id: newId('ole', now),
    timestamp: new Date(now).toISOString(),
    lat,
    lng,
    headingTrue: null,
    headingCompass: null,
    sogKts: null,
    stwKts: null,
    windSpeedKts: null,
    windDir: null,
    beaufort: null,
    seaState: null,
    visibility: null,
    pressureHpa: null,
    tempC: null,
    sailPlan: previous?.sailPlan ?? 'motor',
    engineHours: previous?.engineHours ?? null,
    fuelLevel: previous?.fuelLevel ?? null,
    depthM: null,
    watch: previous?.watch ?? null,
    watchLeader: previous?.watchLeader ?? '',
    event: null,
    notes: '',
    logMileage: null,
    earlier: [],
  };
}

/** Shown in place of a missing value. */
export const NONE = '—';

function formatDms(value: number | null, digits: number, letters: string): string {
  if (value === null) return NONE;
  const { degrees, minutes, seconds } = degreesMinutesSeconds(value);
  const letter = letters.charAt(value >= 0 ? 0 : 1);
  return `${String(degrees).padStart(digits, '0')}°${String(minutes).padStart(2, '0')}'${seconds.toFixed(1)}"${letter}`;
}

/** Returns a latitude as 43°30'0.0"N. */
export const formatLatDms = (lat: number | null) => formatDms(lat, 1, 'NS');
/** Returns a longitude as 001°30'0.0"W. */
export const formatLngDms = (lng: number | null) => formatDms(lng, 3, 'EW');

/** Returns a direction as one of 16 compass points, such as "NNE". */
export const officialLogCompass16 = (direction: number | null) =>
  direction === null ? NONE : compass16(direction);
