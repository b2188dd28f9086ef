import * as v from 'valibot';
import { openOfflineDb } from '../core/store/offlineDb';
import { type IsochroneResult, RoutingNotice } from './isochroneResult';

/** The result of a version that knew one route only. */
const LEGACY_KEY = 'brivanta-isochrone-result';

export const isochroneResultKey = (routeId: string) => `brivanta-isochrone-${routeId}`;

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

export function removeLegacyIsochroneResult() {
  try {
    localStorage.removeItem(LEGACY_KEY);
  } catch {
    // A store that can't be written holds nothing to remove.
  }
}
