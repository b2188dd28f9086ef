import * as v from 'valibot';

export const CREW_COLORS = [
  '#60a5fa',
  '#f87171',
  '#4ade80',
  '#facc15',
  '#c084fc',
  '#fb923c',
  '#2dd4bf',
  '#f472b6',
] as const;

export const CREW_ROLES = ['skipper', 'crew', 'onCall'] as const;

const NO_PREFERENCE = { avoidNight: false, preferNight: false };

export const WatchCrewMember = v.object({
  id: v.string(),
  name: v.string(),
  /** Whoever is on call stands only the watches in heavy weather. */
  role: v.fallback(v.picklist(CREW_ROLES), 'crew'),
  /** Shown beside the name; the rotation doesn't heed it. */
  nightPref: v.fallback(v.object({ avoidNight: v.boolean(), preferNight: v.boolean() }), NO_PREFERENCE),
  color: v.fallback(v.pipe(v.string(), v.hexColor()), CREW_COLORS[0]),
});
export type WatchCrewMember = v.InferOutput<typeof WatchCrewMember>;

export const newMember = (crew: readonly WatchCrewMember[], name: string): WatchCrewMember => ({
  id: crypto.randomUUID(),
  name,
  role: 'crew',
  nightPref: NO_PREFERENCE,
  color: CREW_COLORS[crew.length % CREW_COLORS.length] ?? CREW_COLORS[0],
});

/** Hours of each watch of the cycle. */
const DURATIONS = {
  '3h': [3, 3],
  '4h': [4, 4],
  '4-4-6': [4, 4, 6],
  swedish: [4, 4, 4, 4, 3, 5],
  custom: [4, 4],
} as const satisfies Record<string, readonly number[]>;

export type WatchSystemType = keyof typeof DURATIONS;
/** What an earlier version or another program stored as a type of its own is "custom". */
export const WatchSystemType = v.fallback(v.picklist(Object.keys(DURATIONS) as WatchSystemType[]), (input) =>
  input?.value ? 'custom' : '4h',
);

export interface WatchRotation {
  crewIds: string[];
  durationHours: number;
}

/** One after the other in turn, into at most `count` groups. */
export function splitRoundRobin(ids: readonly string[], count: number): string[][] {
  const groups: string[][] = Array.from({ length: Math.min(count, ids.length) }, () => []);
  for (const [i, id] of ids.entries()) groups[i % groups.length]?.push(id);
  return groups;
}

export const watchkeepers = (crew: readonly WatchCrewMember[]) =>
  crew.filter(({ role }) => role !== 'onCall');

/** The cycle of watches. Without enough groups they are used again in turn. */
export function buildRotations(type: WatchSystemType, crew: readonly WatchCrewMember[]): WatchRotation[] {
  const durations = DURATIONS[type];
  const ids = watchkeepers(crew).map(({ id }) => id);
  const groups = splitRoundRobin(ids, durations.length);
  return durations.map((durationHours, i) => ({ crewIds: groups[i % groups.length] ?? [], durationHours }));
}

export type WatchWarning = { type: 'too-few' | 'uneven-groups' } | { type: 'solo-watch'; name: string };

/** What the skipper should know of a system before the passage. Each name stands once. */
export function validateWatchSystem(type: WatchSystemType, crew: readonly WatchCrewMember[]): WatchWarning[] {
  if (watchkeepers(crew).length < 2) return [{ type: 'too-few' }];
  const groups = buildRotations(type, crew).map(({ crewIds }) => crewIds);
  const sizes = groups.map(({ length }) => length);
  const alone = new Set(groups.flatMap((ids) => (ids.length === 1 ? ids : [])));
  return [
    ...(Math.min(...sizes) < Math.max(...sizes) ? [{ type: 'uneven-groups' } as const] : []),
    ...crew.flatMap(({ id, name }) => (alone.has(id) ? [{ type: 'solo-watch', name } as const] : [])),
  ];
}
