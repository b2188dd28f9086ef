import * as v from 'valibot';
import { create } from 'zustand';
import { breather } from '../../core/breather';
import { loadOnce } from '../../core/loadOnce';
import type { Place } from '../../core/map/places/place';
import { readInstalledFile } from '../../core/net/installedFile';

/**
 * Path of the points of ActiveCaptain, a database of places that sailors describe and rate. This file and the next are optional:
 * users install them.
 */
const POIS = 'activecaptain/pois.json';
/** Path of the points' details. */
const SUMMARIES = 'activecaptain/summaries.json';

const Poi = v.object({
  id: v.string(),
  name: v.string(),
  lat: v.pipe(v.number(), v.minValue(-90), v.maxValue(90)),
  lng: v.pipe(v.number(), v.minValue(-180), v.maxValue(180)),
  type: v.string(),
  reviewCount: v.fallback(v.number(), 0),
  /** From 1 to 5; 0 means not rated. */
  rating: v.fallback(v.number(), 0),
});
export type ActiveCaptainPoi = v.InferOutput<typeof Poi> & Place;

const text = v.fallback(v.optional(v.string()), undefined);
const count = v.fallback(v.optional(v.number(), 0), 0);
const Answers = v.fallback(v.record(v.string(), v.unknown()), {});
const Counted = v.fallback(v.looseObject({ total: count }), { total: 0 });

/** A point's details. Services are "Yes" or "No"; any other value means unknown. */
const Summary = v.object({
  contact: v.fallback(
    v.object({
      vhfChannel: text,
      phone: text,
      email: text,
      website: text,
      addressStreet: text,
      addressCity: text,
      addressState: text,
      addressCountry: text,
    }),
    {},
  ),
  dockage: Counted,
  fuel: Answers,
  mooring: Counted,
  navigation: Answers,
  amenity: Answers,
  services: Answers,
  reviewSummary: v.fallback(v.nullish(v.object({ averageRating: count, numberOfReviews: count })), null),
  featuredReview: v.fallback(v.object({ text, dateVisited: text, rating: count }), { rating: 0 }),
});
export type ActiveCaptainSummary = v.InferOutput<typeof Summary>;

/** Returns the unit of the lengths in a part of a point's details, such as `dockage`. Feet if the part doesn't name one. */
export const lengthUnitOf = ({ distanceUnit }: Readonly<Record<string, unknown>>): string =>
  typeof distanceUnit === 'string' && distanceUnit !== 'Unknown' && distanceUnit ? distanceUnit : 'ft';

interface CommunityPoints {
  pois: readonly ActiveCaptainPoi[];
  /** By the points' ids. Each record is validated when it is read, by `getActiveCaptainSummary`. */
  summaries: Readonly<Record<string, unknown>>;
}

export const useCommunityPoints = create<CommunityPoints>()(() => ({ pois: [], summaries: {} }));

async function loadPoints() {
  const list = await readInstalledFile(POIS);
  if (!Array.isArray(list)) return;
  const pause = breather();
  const pois: ActiveCaptainPoi[] = [];
  for (const record of list) {
    await pause();
    const parsed = v.safeParse(Poi, record);
    if (!parsed.success) continue;
    const { type, reviewCount } = parsed.output;
    pois.push({ ...parsed.output, kind: type, isDanger: type === 'Hazard', rank: reviewCount });
  }
  useCommunityPoints.setState({ pois });
}

/** Loads the points and their details. Returns whether both files were read. */
async function loadPointsAndSummaries(): Promise<boolean> {
  const hasPoints = () => useCommunityPoints.getState().pois.length > 0;
  if (!hasPoints()) await loadPoints();
  if (!hasPoints()) return false;
  const summaries = v.safeParse(v.record(v.string(), v.unknown()), await readInstalledFile(SUMMARIES));
  if (summaries.success) useCommunityPoints.setState({ summaries: summaries.output });
  return summaries.success;
}

/** Loads the points into the store, once. Files that were missing are looked for again at the next call. */
export const loadCommunityPoints = loadOnce(loadPointsAndSummaries, (isComplete) => isComplete);

/** Returns a point's details, or null. */
export function getActiveCaptainSummary(
  { summaries }: CommunityPoints,
  id: string,
): ActiveCaptainSummary | null {
  const parsed = v.safeParse(Summary, summaries[id]);
  return parsed.success ? parsed.output : null;
}
