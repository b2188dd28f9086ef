import { useEffect, useState } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { type TideRange, tideRange } from '../../ocean/tides/tideRange';
import { fetchLocalTidePrediction } from '../../ocean/tides/tideService';
import type { RoutePoint } from '../../planning/routes/alongRoute';
import type { Passage } from '../passage/simulatePassage';

/**
 * Tides are listed for this long before and after the boat is at a waypoint. Where there are two tides a day, that includes a high
 * and a low water.
 */
const AROUND_MS = 7 * HOUR_MS;
/** Debounce time, because a route changes continuously while it is dragged. */
const DEBOUNCE_MS = 1000;

type Turn = TideRange['turns'][number];

export interface TideOnPassage extends Turn {
  /** Index in the list of `pointsOfPassage`. */
  waypointIndex: number;
  /** Whether the tide is from a gauge outside the waypoint's own harbour. */
  isApproximate: boolean;
}

interface TidesOnPassage {
  /** Sorted by waypoint, then by time. */
  turns: TideOnPassage[];
  /** "none" if no tide is known, "off" if the tide service doesn't respond: then tides may be missing. */
  state: 'waiting' | 'ready' | 'none' | 'off';
}

const WAITING: TidesOnPassage = { turns: [], state: 'waiting' };

/**
 * High and low water around the time when the boat is there, at each of the `pointsOfPassage`, except where she is under way
 * now.
 */
export function useTidesOnPassage(
  { departureMs, legs, isUnderWay }: Passage,
  points: readonly RoutePoint[],
): TidesOnPassage {
  const [tides, setTides] = useState({ ...WAITING, placesKey: '' });
  const timesMs = [departureMs, ...legs.map(({ endMs }) => endMs)];
  const first = isUnderWay ? 1 : 0;
  const waypoints = points.slice(first);
  const placesKey = JSON.stringify(waypoints.map(({ lat, lng }) => [lat, lng]));
  const requestKey = JSON.stringify(waypoints.map(({ lat, lng }, i) => [lat, lng, timesMs[first + i]]));
  useEffect(() => {
    let isCancelled = false;
    const fetchTides = async () => {
      const places: [lat: number, lng: number, timeMs: number][] = JSON.parse(requestKey);
      const turns: TideOnPassage[] = [];
      let state: TidesOnPassage['state'] = 'none';
      for (const [i, [lat, lng, timeMs]] of places.entries()) {
        const tide = await fetchLocalTidePrediction(lat, lng, timeMs - AROUND_MS, timeMs + AROUND_MS);
        if (isCancelled) return;
        if (!tide) {
          state = 'off';
          break;
        }
        if (tide.is_out_of_range) continue; // no gauge tells these heights, and the diagram has no space to say so
        const isApproximate = tide.station?.is_elsewhere === true;
        const waypointIndex = first + i;
        turns.push(...tideRange(tide).turns.map((turn) => ({ ...turn, waypointIndex, isApproximate })));
      }
      setTides({ turns, state: turns.length > 0 && state !== 'off' ? 'ready' : state, placesKey });
    };
    const pause = setTimeout(() => void fetchTides(), DEBOUNCE_MS);
    return () => {
      isCancelled = true;
      clearTimeout(pause);
    };
  }, [requestKey, placesKey, first]);
  return tides.placesKey === placesKey ? tides : WAITING; // the tides of other waypoints would be shown at these
}
