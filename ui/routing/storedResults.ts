import * as v from 'valibot';
import { type OfflineStoreSchema, openOfflineDb } from '../core/store/offlineDb';
import { recordCopies } from '../core/store/recordCopies';
import { type IsochroneResult, RoutingNotice, trackOf } from './isochroneResult';
import type { DeparturePlan } from './planner/departurePlan';
import { waitsOf } from './waits';

/**
 * Version of the routing's records. Raise it whenever their content changes: those of other versions count as missing, and are computed
 * anew.
 */
const VERSION = 1;

/** Key prefixes of the routing's records. The object store also holds other data of routes. */
const KEY_STARTS = ['brivanta-isochrone-', 'brivanta-iso-', 'brivanta-dep-plan-'];

/** Key of the current result of a route. */
export const isochroneResultKey = (routeId: string) => `brivanta-isochrone-${routeId}`;
/** Key of one of the stored runs of a route. */
export const isochroneHistoryKey = (routeId: string, runId: number) =>
  `brivanta-iso-hist-${routeId}_${runId}`;
/** Key of the list of a route's stored runs. */
export const isochroneHistoryIndexKey = (routeId: string) => `brivanta-iso-hist-${routeId}_index`;

/** The host's copies of the routing's records. */
export const resultCopies = recordCopies({
  kind: 'routing',
  open: openOfflineDb,
  ids: (db) => db.getAllKeys('offlineSnapshots'),
  ranges: (id) => [['offlineSnapshots', id, id]],
});

type Snapshot = OfflineStoreSchema['offlineSnapshots']['value'];
interface ReadableStore {
  get(key: string): Promise<Snapshot | undefined>;
}

/** Puts and deletes records in one transaction, and then their copies. `plan` can read the store. */
async function writeRecords(
  plan: (store: ReadableStore) => Promise<{ puts?: Snapshot[]; deletedIds?: string[] }>,
): Promise<void> {
  const { store, done } = (await resultCopies.open()).transaction('offlineSnapshots', 'readwrite');
  const write = async () => {
    const { puts = [], deletedIds = [] } = await plan(store);
    for (const record of puts) await store.put({ ...record, version: VERSION });
    for (const id of deletedIds) await store.delete(id);
    return { puts, deletedIds };
  };
  const [{ puts, deletedIds }] = await Promise.all([write(), done]);
  await Promise.all([...puts.map(({ id }) => resultCopies.copy(id)), ...deletedIds.map(resultCopies.remove)]);
}

const Route = v.looseObject({ points: v.array(v.looseObject({ lat: v.number(), lng: v.number() })) });

/** In a restored backup, dates are strings. */
const Time = v.pipe(
  v.nonNullish(v.unknown()),
  v.transform((time) => new Date(time as Date | string)),
  v.date(),
);

/** The fields that need a check or a conversion. */
const StoredResult = v.looseObject({
  version: v.literal(VERSION),
  result: v.looseObject({
    optimizedRoute: Route,
    directRoute: Route,
    config: v.looseObject({ departureTime: Time, speedKn: v.optional(v.number(), 6) }),
    isochrones: v.fallback(v.array(v.looseObject({ nodes: v.array(v.unknown()) })), []),
    paretoFront: v.fallback(v.array(v.looseObject({ route: Route })), []),
    departureWindows: v.optional(
      v.fallback(v.array(v.looseObject({ departureTime: Time, route: v.nullable(Route) })), []),
    ),
    selectedParetoIndex: v.fallback(v.number(), -1),
    notices: v.fallback(v.array(RoutingNotice), []),
  }),
});

/** Stores the current result of a route. */
export async function saveIsochroneResult(routeId: string, result: IsochroneResult): Promise<void> {
  await writeRecords(async () => ({ puts: [{ id: isochroneResultKey(routeId), routeId, result }] }));
}

async function load(key: string): Promise<IsochroneResult | null> {
  const stored = v.safeParse(StoredResult, await (await resultCopies.open()).get('offlineSnapshots', key));
  return stored.success ? (stored.output.result as unknown as IsochroneResult) : null;
}

export const loadIsochroneResult = (routeId: string) => load(isochroneResultKey(routeId));
export const loadIsochroneHistoryRun = (routeId: string, runId: number) =>
  load(isochroneHistoryKey(routeId, runId));

/** An entry in the list of stored runs. */
const HistoryEntry = v.object({
  /** The `computedAt` of its result. */
  id: v.number(),
  /** Departure, in epoch milliseconds. */
  depMs: v.number(),
  objective: v.string(),
});
export type IsochroneHistoryEntry = v.InferOutput<typeof HistoryEntry>;

const HistoryIndex = v.fallback(v.object({ version: v.literal(VERSION), runs: v.array(HistoryEntry) }), {
  version: VERSION,
  runs: [],
});

const MAX_RUNS = 12;

const readIndex = async (store: ReadableStore, routeId: string) =>
  v.parse(HistoryIndex, await store.get(isochroneHistoryIndexKey(routeId))).runs;

const indexRecord = (routeId: string, runs: readonly IsochroneHistoryEntry[]): Snapshot => ({
  id: isochroneHistoryIndexKey(routeId),
  routeId,
  runs,
});

/** The stored runs of a route, sorted by departure. */
export async function readIsochroneHistoryIndex(routeId: string): Promise<IsochroneHistoryEntry[]> {
  return readIndex((await resultCopies.open()).transaction('offlineSnapshots').store, routeId);
}

/**
 * Stores runs of a route, replacing those with the same id. Only the runs with the twelve latest departures are kept.
 */
export async function saveIsochroneRuns(
  routeId: string,
  results: readonly IsochroneResult[],
): Promise<IsochroneHistoryEntry[]> {
  const entries = results.map(({ computedAt, config }) => ({
    id: computedAt,
    depMs: config.departureTime.getTime(),
    objective: config.objective,
  }));
  let runs: IsochroneHistoryEntry[] = [];
  await writeRecords(async (store) => {
    const otherRuns = (await readIndex(store, routeId)).filter(({ id }) =>
      entries.every((run) => run.id !== id),
    );
    runs = [...otherRuns, ...entries].sort((a, b) => a.depMs - b.depMs);
    const dropped = runs.splice(0, runs.length - MAX_RUNS);
    const droppedIds = dropped.map(({ id }) => isochroneHistoryKey(routeId, id));
    const runRecords = results.map((result) => ({
      id: isochroneHistoryKey(routeId, result.computedAt),
      routeId,
      result,
    }));
    return { puts: [...runRecords, indexRecord(routeId, runs)], deletedIds: droppedIds };
  });
  return runs;
}

/** Deletes runs of a route, all by default. Returns them, so that the deletion can be undone. */
export async function removeIsochroneRuns(
  routeId: string,
  isRemoved: (run: IsochroneHistoryEntry) => boolean = () => true,
): Promise<IsochroneResult[]> {
  const runs = await readIsochroneHistoryIndex(routeId);
  const removed = runs.filter(isRemoved);
  const results = await Promise.all(removed.map(({ id }) => loadIsochroneHistoryRun(routeId, id)));
  await writeRecords(async (store) => {
    const storedRuns = await readIndex(store, routeId);
    const remaining = storedRuns.filter(({ id }) => removed.every((run) => run.id !== id));
    return {
      puts: [indexRecord(routeId, remaining)],
      deletedIds: removed.map(({ id }) => isochroneHistoryKey(routeId, id)),
    };
  });
  return results.filter((result) => result !== null);
}

export async function removeIsochroneResult(routeId: string): Promise<void> {
  await writeRecords(async () => ({ deletedIds: [isochroneResultKey(routeId)] }));
}

const departurePlanKey = (routeId: string) => `brivanta-dep-plan-${routeId}`;

const StoredPlan = v.looseObject({
  version: v.literal(VERSION),
  plan: v.looseObject({
    entries: v.array(v.looseObject({ departureTime: Time, route: v.nullable(Route) })),
    departures: v.array(v.number()),
    stops: v.array(v.object({ lat: v.number(), lng: v.number() })),
    notices: v.array(RoutingNotice),
  }),
});

/** Maximum number of places that are stored of a compared passage. */
const PLACES_OF_WAY = 100;

/** Leaves out places of a way that has too many. */
function thinned<Place>(way: readonly Place[]): Place[] {
  const every = way.length > PLACES_OF_WAY ? Math.ceil(way.length / (PLACES_OF_WAY - 1)) : 1;
  return way.filter((_, i) => i % every === 0 || i === way.length - 1);
}

/** Stores the compared departures of a route. Their tracks are stored with fewer places, to save space. */
export async function saveDeparturePlan(routeId: string, plan: DeparturePlan): Promise<void> {
  const entries = plan.entries.map(({ route, ...entry }) => ({
    ...entry,
    route: route && {
      ...route,
      waits: waitsOf(route),
      track: thinned(trackOf(route)),
      restOfWay: thinned(route.restOfWay ?? []),
    },
  }));
  const record = { id: departurePlanKey(routeId), routeId, plan: { ...plan, entries } };
  await writeRecords(async () => ({ puts: [record] }));
}

export async function loadDeparturePlan(routeId: string): Promise<DeparturePlan | null> {
  const record = await (await resultCopies.open()).get('offlineSnapshots', departurePlanKey(routeId));
  const stored = v.safeParse(StoredPlan, record);
  return stored.success ? (stored.output.plan as unknown as DeparturePlan) : null;
}

export async function deleteDeparturePlan(routeId: string): Promise<void> {
  await writeRecords(async () => ({ deletedIds: [departurePlanKey(routeId)] }));
}

/**
 * Deletes the routing data of routes that no longer exist. Does nothing if there are no routes: the list may have been
 * unreadable.
 */
export async function removeResultsWithoutRoute(routeIds: readonly string[]): Promise<void> {
  if (routeIds.length === 0) return;
  const { store } = (await resultCopies.open()).transaction('offlineSnapshots');
  const deletedIds: string[] = [];
  let cursor = await store.index('routeId').openKeyCursor();
  for (; cursor; cursor = await cursor.continue()) {
    const { key: routeId, primaryKey } = cursor;
    if (!routeIds.includes(routeId) && KEY_STARTS.some((start) => primaryKey.startsWith(start)))
      deletedIds.push(primaryKey);
  }
  if (deletedIds.length > 0) await writeRecords(async () => ({ deletedIds }));
}
