import * as v from 'valibot';
import type { Box, LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';

export const ATLAS_KIND_ORDER = ['fish', 'mammal', 'cephalopod', 'crustacean', 'reptile', 'other'] as const;
export type SpeciesKind = (typeof ATLAS_KIND_ORDER)[number];

export interface MarineSpecies {
  aphiaID: number;
  scientificName: string;
  kind: SpeciesKind;
  /** Records tell where somebody looked, not where there are many. */
  occurrenceCount: number;
}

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
  const found = KINDS.find(([, pattern]) => pattern.test(name))?.[0];
  return found ?? (/arthropoda/i.test(taxon.phylum ?? '') ? 'crustacean' : 'other');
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

/** The animals that were recorded in an area. Families and other ranks are left out. */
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

export interface ObisOccurrence extends LatLng {
  /** Null where the date tells no month. */
  timeMs: number | null;
  depthM: number | null;
}

const LONGEST_MS = 31 * DAY_MS;

/** A date can be a year alone, or a time from one day to another: a survey's whole year isn't its January. */
function timeOf(eventDate: string): number | null {
  const [from = '', to = ''] = eventDate.split('/');
  const timeMs = Date.parse(from);
  const isVague = !/^\d{4}-\d{2}/.test(from) || Date.parse(to) - timeMs > LONGEST_MS;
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
            timeMs: timeOf(eventDate ?? ''),
          },
        ];
      },
    ),
  })),
);

/** What a sailor sees or catches. Surveys count far more plankton. */
const LARGE: readonly SpeciesKind[] = ['fish', 'mammal', 'cephalopod', 'reptile'];
const isLarge = ({ kind }: MarineSpecies) => Number(LARGE.includes(kind));

/** Several answers as one: a box across 180° is asked for in two. Large animals first, then by their records. */
export function joinSpecies(lists: readonly (readonly MarineSpecies[])[]): MarineSpecies[] {
  const byId = new Map<number, MarineSpecies>();
  for (const one of lists.flat()) {
    const known = byId.get(one.aphiaID);
    const occurrenceCount = one.occurrenceCount + (known?.occurrenceCount ?? 0);
    byId.set(one.aphiaID, { ...one, occurrenceCount });
  }
  return [...byId.values()].sort((a, b) => isLarge(b) - isLarge(a) || b.occurrenceCount - a.occurrenceCount);
}

/** Areas are asked for in tenths of a degree, so that a small pan asks nothing. */
export const atlasBox = ({ south, west, north, east }: Box): Box => ({
  south: Math.max(-90, Math.floor(10 * south) / 10),
  west: Math.floor(10 * west) / 10,
  north: Math.min(90, Math.ceil(10 * north) / 10),
  east: Math.ceil(10 * east) / 10,
});

export function widenAtlasBox({ south, west, north, east }: Box, factor: number): Box {
  const [high, wide] = [((north - south) * (factor - 1)) / 2, ((east - west) * (factor - 1)) / 2];
  return {
    south: Math.max(-90, south - high),
    west: west - wide,
    north: Math.min(90, north + high),
    east: east + wide,
  };
}

/** How often it was recorded in each month, January first; null where no date is known. */
export function monthsOfOccurrences(occurrences: readonly ObisOccurrence[]): number[] | null {
  const months = new Array<number>(12).fill(0);
  for (const { timeMs } of occurrences)
    if (timeMs !== null) {
      const month = new Date(timeMs).getUTCMonth();
      months[month] = (months[month] ?? 0) + 1;
    }
  return months.some((count) => count > 0) ? months : null;
}
