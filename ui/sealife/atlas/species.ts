import * as v from 'valibot';
import type { Box, LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';

/** The kinds of animals in the species atlas, in the order of its filters. */
export const ATLAS_KIND_ORDER = ['fish', 'mammal', 'cephalopod', 'crustacean', 'reptile', 'other'] as const;
export type SpeciesKind = (typeof ATLAS_KIND_ORDER)[number];

export interface MarineSpecies {
  /** Number in WoRMS, the World Register of Marine Species. */
  aphiaID: number;
  scientificName: string;
  kind: SpeciesKind;
  /** Number of records. It says how often people looked, not how common the species is. */
  occurrenceCount: number;
}

/** Patterns for the names of taxonomic classes. */
const KINDS: readonly [SpeciesKind, RegExp][] = [
  ['mammal', /mammalia/],
  ['reptile', /reptilia/],
  ['cephalopod', /cephalopoda/],
  ['crustacean', /malacostraca/],
  [
    'fish',
    /actinopter|teleoste|osteichthy|elasmobranch|chondrichthy|cyclostom|myxini|petromyzont|sarcopterygii/,
  ],
];

export function taxonGroup(taxon: { class?: string | null; phylum?: string | null }): SpeciesKind {
  const name = (taxon.class ?? '').toLowerCase();
  const kind = KINDS.find(([, pattern]) => pattern.test(name))?.[0];
  return kind ?? (/arthropoda/i.test(taxon.phylum ?? '') ? 'crustacean' : 'other');
}

const text = v.fallback(v.nullish(v.string()), null);
const id = v.fallback(v.nullish(v.number()), null);
const Taxon = v.object({
  scientificName: text,
  aphiaID: id,
  taxonID: id,
  taxonRank: text,
  class: text,
  phylum: text,
  records: v.fallback(v.number(), 0),
});

/** Reads the species recorded in an area. Families and other ranks are left out. */
export const Checklist = v.pipe(
  v.object({ results: v.array(Taxon) }),
  v.transform(({ results }) => ({
    species: results.flatMap((taxon): MarineSpecies[] => {
      const { scientificName, records } = taxon;
      const aphiaID = taxon.aphiaID ?? taxon.taxonID;
      if (!scientificName || !aphiaID || taxon.taxonRank?.toLowerCase() !== 'species') return [];
      return [{ aphiaID, scientificName, kind: taxonGroup(taxon), occurrenceCount: records }];
    }),
  })),
);

/** A record of a species in OBIS, the international database of marine life. */
export interface ObisOccurrence extends LatLng {
  /** Null when the date is too vague to give the month. */
  timeMs: number | null;
  depthM: number | null;
}

const MAX_SPAN_MS = 31 * DAY_MS;

/** Beginning of a date such as "2019-07-14" or "2019-07-14/2019-08-02"; null for a year alone or a long span. */
function startOf(eventDate: string): number | null {
  const [from = '', to = ''] = eventDate.split('/');
  const timeMs = Date.parse(from);
  const isVague = !/^\d{4}-\d{2}/.test(from) || Date.parse(to) - timeMs > MAX_SPAN_MS;
  return isVague || Number.isNaN(timeMs) ? null : timeMs;
}

const Occurrence = v.object({
  decimalLatitude: v.fallback(v.nullish(v.number()), null),
  decimalLongitude: v.fallback(v.nullish(v.number()), null),
  eventDate: text,
  depth: v.fallback(v.nullish(v.number()), null),
});

export const Occurrences = v.pipe(
  v.object({ results: v.array(Occurrence) }),
  v.transform(({ results }) => ({
    occurrences: results.flatMap(
      ({ decimalLatitude, decimalLongitude, eventDate, depth }): ObisOccurrence[] => {
        if (decimalLatitude == null || decimalLongitude == null) return [];
        return [
          {
            lat: decimalLatitude,
            lng: decimalLongitude,
            depthM: depth ?? null,
            timeMs: startOf(eventDate ?? ''),
          },
        ];
      },
    ),
  })),
);

/** Kinds that a sailor sees or catches. They are listed first, because surveys record far more small animals. */
const LARGE: readonly SpeciesKind[] = ['fish', 'mammal', 'cephalopod', 'reptile'];
const isLarge = ({ kind }: MarineSpecies) => Number(LARGE.includes(kind));

/**
 * Joins the lists of several areas, adding up the records of each species. Sorted: large animals first, then by
 * records.
 */
export function joinSpecies(lists: readonly (readonly MarineSpecies[])[]): MarineSpecies[] {
  const byId = new Map<number, MarineSpecies>();
  for (const species of lists.flat()) {
    const listed = byId.get(species.aphiaID);
    const occurrenceCount = species.occurrenceCount + (listed?.occurrenceCount ?? 0);
    byId.set(species.aphiaID, { ...species, occurrenceCount });
  }
  return [...byId.values()].sort((a, b) => isLarge(b) - isLarge(a) || b.occurrenceCount - a.occurrenceCount);
}

/** Rounds an area outwards to tenths of a degree, so that a small pan needs no new request. */
export const atlasBox = ({ south, west, north, east }: Box): Box => ({
  south: Math.max(-90, Math.floor(10 * south) / 10),
  west: Math.floor(10 * west) / 10,
  north: Math.min(90, Math.ceil(10 * north) / 10),
  east: Math.ceil(10 * east) / 10,
});

export function widenAtlasBox({ south, west, north, east }: Box, factor: number): Box {
  const latDeg = ((north - south) * (factor - 1)) / 2;
  const lngDeg = ((east - west) * (factor - 1)) / 2;
  return {
    south: Math.max(-90, south - latDeg),
    west: west - lngDeg,
    north: Math.min(90, north + latDeg),
    east: east + lngDeg,
  };
}

/** Number of records in each month, January first; null when none has a date. */
export function monthsOfOccurrences(occurrences: readonly ObisOccurrence[]): number[] | null {
  const months = new Array<number>(12).fill(0);
  for (const { timeMs } of occurrences)
    if (timeMs !== null) {
      const month = new Date(timeMs).getUTCMonth();
      months[month] = (months[month] ?? 0) + 1;
    }
  return months.some((count) => count > 0) ? months : null;
}
