import { useEffect, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import { fetchUvIndex } from './uvIndex';
import { fetchWorldTides } from './worldTides';

type Place = LatLng & { id: string };

/** A service's answers for each waypoint, by its id; refreshed every hour. */
function useByWaypoint<T>(
  ask: (lat: number, lng: number) => Promise<T | null>,
  waypoints: readonly Place[],
): Readonly<Record<string, T | null>> {
  const [answers, setAnswers] = useState<Record<string, T | null>>({});
  const hour = useNow(HOUR_MS);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new hour asks again
  useEffect(() => {
    let current = true;
    for (const { id, lat, lng } of waypoints) {
      ask(lat, lng).then((answer) => current && setAnswers((others) => ({ ...others, [id]: answer })));
    }
    return () => {
      current = false;
    };
  }, [ask, waypoints, hour]);
  return answers;
}

/** Pass the same array between renders: a new one asks the service again, at the expense of the sailor's key. */
export const useWaypointUvIndex = (waypoints: readonly Place[]) => useByWaypoint(fetchUvIndex, waypoints);
export const useWaypointTides = (waypoints: readonly Place[]) => useByWaypoint(fetchWorldTides, waypoints);
