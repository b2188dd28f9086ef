import * as v from 'valibot';
import { randomUuid } from '../../../common/randomUuid';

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

/** Stored record of a crew member. */
export const WatchCrewMember = v.object({
  id: v.string(),
  name: v.string(),
  /** Somebody on call stands no watches of his own, but can be added to those in heavy weather. */
  role: v.fallback(v.picklist(CREW_ROLES), 'crew'),
  /** Shown beside the name, but not considered in the rotation. */
  nightPref: v.fallback(v.object({ avoidNight: v.boolean(), preferNight: v.boolean() }), NO_PREFERENCE),
  color: v.fallback(v.pipe(v.string(), v.hexColor()), CREW_COLORS[0]),
});
export type WatchCrewMember = v.InferOutput<typeof WatchCrewMember>;

export const newMember = (crew: readonly WatchCrewMember[], name: string): WatchCrewMember => ({
  id: randomUuid(),
  name,
  role: 'crew',
  nightPref: NO_PREFERENCE,
  color: CREW_COLORS[crew.length % CREW_COLORS.length] ?? CREW_COLORS[0],
});

/** The length of each watch in the cycle, in hours. */
const DURATIONS = {
  '3h': [3, 3],
  '4h': [4, 4],
  '4-4-6': [4, 4, 6],
  swedish: [4, 4, 4, 4, 3, 5],
  custom: [4, 4],
} as const satisfies Record<string, readonly number[]>;

export type WatchSystemType = keyof typeof DURATIONS;
/** An unknown stored type, from an earlier version or another program, becomes "custom". */
export const WatchSystemType = v.fallback(v.picklist(Object.keys(DURATIONS) as WatchSystemType[]), (input) =>
  input?.value ? 'custom' : '4h',
);

/** One watch of the cycle, with the people who stand it. */
export interface WatchRotation {
  crewIds: string[];
  durationHours: number;
}

/** Deals the ids out in turn into at most `count` groups. */
export function splitRoundRobin(ids: readonly string[], count: number): string[][] {
  const groups: string[][] = Array.from({ length: Math.min(count, ids.length) }, () => []);
  for (const [i, id] of ids.entries()) groups[i % groups.length]?.push(id);
  return groups;
}

/** The crew members who stand regular watches. */
export const watchkeepers = (crew: readonly WatchCrewMember[]) =>
  crew.filter(({ role }) => role !== 'onCall');

/** The cycle of watches for a crew. If there are fewer groups than watches, the groups repeat. */
export function buildRotations(type: WatchSystemType, crew: readonly WatchCrewMember[]): WatchRotation[] {
  const durations = DURATIONS[type];
  const ids = watchkeepers(crew).map(({ id }) => id);
  const groups = splitRoundRobin(ids, durations.length);
  return durations.map((durationHours, i) => ({ crewIds: groups[i % groups.length] ?? [], durationHours }));
}

export type WatchWarning = { type: 'too-few' | 'uneven-groups' } | { type: 'solo-watch'; name: string };

/** Warnings on a watch system with this crew: too few people, uneven groups, and who stands watch alone. */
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
