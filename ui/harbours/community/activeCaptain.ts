import * as v from 'valibot';
import { create } from 'zustand';
import { breather } from '../../core/breather';
import type { Place } from '../../core/map/places/place';
import { readInstalledFile } from '../../core/net/installedFile';

/** Points and their details, as their community exports them. The program brings none along. */
const POIS = 'activecaptain/pois.json';
const SUMMARIES = 'activecaptain/summaries.json';

const Poi = v.object({
  id: v.string(),
  name: v.string(),
  lat: v.pipe(v.number(), v.minValue(-90), v.maxValue(90)),
  lng: v.pipe(v.number(), v.minValue(-180), v.maxValue(180)),
  type: v.string(),
  reviewCount: v.fallback(v.number(), 0),
  /** From 0 to 5; 0 is not rated. */
  rating: v.fallback(v.number(), 0),
});
export type ActiveCaptainPoi = v.InferOutput<typeof Poi> & Place;

const text = v.fallback(v.optional(v.string()), undefined);
const count = v.fallback(v.optional(v.number(), 0), 0);
const Answers = v.fallback(v.record(v.string(), v.unknown()), {});
const Counted = v.fallback(v.looseObject({ total: count }), { total: 0 });

/** A point's details. "Yes" is yes, "No" is no; all else isn't known. */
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

interface CommunityPoints {
  pois: readonly ActiveCaptainPoi[];
  /** By the points' ids, unchecked until one is looked up. */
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
    const read = v.safeParse(Poi, record);
    if (!read.success) continue;
    const { type, reviewCount } = read.output;
    pois.push({ ...read.output, kind: type, isDanger: type === 'Hazard', rank: reviewCount });
  }
  useCommunityPoints.setState({ pois });
}

async function load(): Promise<boolean> {
  const hasPoints = () => useCommunityPoints.getState().pois.length > 0;
  if (!hasPoints()) await loadPoints();
  if (!hasPoints()) return false;
  const summaries = v.safeParse(v.record(v.string(), v.unknown()), await readInstalledFile(SUMMARIES));
  if (summaries.success) useCommunityPoints.setState({ summaries: summaries.output });
  return summaries.success;
}

let loading: Promise<boolean> | null = null;

/** What didn't come is asked for again at the next use. */
export async function loadCommunityPoints(): Promise<void> {
  loading ??= load();
  if (!(await loading)) loading = null;
}

/** A point's details; null without any. */
export function getActiveCaptainSummary(
  { summaries }: CommunityPoints,
  id: string,
): ActiveCaptainSummary | null {
  const read = v.safeParse(Summary, summaries[id]);
  return read.success ? read.output : null;
}
