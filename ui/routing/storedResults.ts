import * as v from 'valibot';
import { openOfflineDb } from '../core/store/offlineDb';
import { removeText } from '../core/store/smallStore';
import { type IsochroneResult, RoutingNotice } from './isochroneResult';

/** The result of a version that knew one route only. */
const LEGACY_KEY = 'brivanta-isochrone-result';

const KEY_START = 'brivanta-isochrone-';

export const isochroneResultKey = (routeId: string) => KEY_START + routeId;

const Route = v.looseObject({ points: v.array(v.looseObject({ lat: v.number(), lng: v.number() })) });

/** A backup is a text, and so are the times in it. */
const Time = v.union([
  v.date(),
  v.pipe(
    v.string(),
    v.isoTimestamp(),
    v.transform((text) => new Date(text)),
  ),
]);

/** As much as a chart and a panel stand on; what is missing besides is from before it was there. */
const StoredResult = v.looseObject({
  result: v.looseObject({
    optimizedRoute: Route,
    directRoute: Route,
    config: v.looseObject({ departureTime: Time }),
    isochrones: v.fallback(v.array(v.looseObject({ nodes: v.array(v.unknown()) })), []),
    paretoFront: v.fallback(v.array(v.looseObject({ route: Route })), []),
    departureWindows: v.optional(
      v.fallback(v.array(v.looseObject({ departureTime: Time, route: v.nullable(Route) })), []),
    ),
    selectedParetoIndex: v.fallback(v.number(), -1),
    notices: v.fallback(v.array(RoutingNotice), []),
  }),
});

/** A route's current result, with its fronts. */
export async function saveIsochroneResult(routeId: string, result: IsochroneResult): Promise<void> {
  await (await openOfflineDb()).put('offlineSnapshots', { id: isochroneResultKey(routeId), routeId, result });
}

export async function loadIsochroneResult(routeId: string): Promise<IsochroneResult | null> {
  const record = await (await openOfflineDb()).get('offlineSnapshots', isochroneResultKey(routeId));
  const stored = v.safeParse(StoredResult, record);
  return stored.success ? (stored.output.result as unknown as IsochroneResult) : null;
}

export async function removeIsochroneResult(routeId: string): Promise<void> {
  await (await openOfflineDb()).delete('offlineSnapshots', isochroneResultKey(routeId));
}

/** Without any route everything stays: the list may have been unreadable. */
export async function removeResultsWithoutRoute(routeIds: readonly string[]): Promise<void> {
  if (routeIds.length === 0) return;
  const keys = new Set(routeIds.map(isochroneResultKey));
  const db = await openOfflineDb();
  for (const key of await db.getAllKeys(
    'offlineSnapshots',
    IDBKeyRange.bound(KEY_START, `${KEY_START}\uffff`),
  ))
    if (!keys.has(key)) await db.delete('offlineSnapshots', key);
}

export const removeLegacyIsochroneResult = () => removeText(LEGACY_KEY);
