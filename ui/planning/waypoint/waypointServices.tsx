import { useEffect, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { asyncEffect } from '../../core/asyncEffect';
import { useNow } from '../../core/kit/useNow';
import { fetchUvIndex } from './uvIndex';
import { fetchWorldTides } from './worldTides';

type Place = LatLng & { id: string };

/** The values of a service at each waypoint, by the waypoints' ids. Refreshed every hour. */
function useByWaypoint<T>(
  fetchValue: (lat: number, lng: number) => Promise<T | null>,
  waypoints: readonly Place[],
): Readonly<Record<string, T | null>> {
  const [values, setValues] = useState<Record<string, T | null>>({});
  const hour = useNow(HOUR_MS);
  // biome-ignore lint/correctness/useExhaustiveDependencies: fetched again every hour
  useEffect(
    () =>
      asyncEffect((signal) =>
        Promise.all(
          waypoints.map(async ({ id, lat, lng }) => {
            const value = await fetchValue(lat, lng);
            if (!signal.aborted) setValues((others) => ({ ...others, [id]: value }));
          }),
        ),
      ),
    [fetchValue, waypoints, hour],
  );
  return values;
}

/**
 * The UV index or the tides at each waypoint, by the waypoints' ids. Memoise the array that you pass: a new array repeats the
 * requests, which use up the quota of the sailor's API key.
 */
export const useWaypointUvIndex = (waypoints: readonly Place[]) => useByWaypoint(fetchUvIndex, waypoints);
export const useWaypointTides = (waypoints: readonly Place[]) => useByWaypoint(fetchWorldTides, waypoints);
