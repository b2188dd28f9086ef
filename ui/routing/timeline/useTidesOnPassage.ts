import { useEffect, useState } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { fetchLocalTidePrediction, heightsOf } from '../../ocean/tides/tideService';
import { type TideTurn, tideTurns } from '../../ocean/tides/tideTurns';
import type { RoutePoint } from '../../planning/routes/alongRoute';
import type { Passage } from '../passage/reckonPassage';

/** One high and one low water lie within it, whatever the tide. */
const AROUND_MS = 7 * HOUR_MS;
/** A route that is being dragged asks for nothing. */
const PAUSE_MS = 1000;

export interface TideOnPassage extends TideTurn {
  waypointIndex: number;
  /** Of a gauge outside the place's own harbour. */
  isAbout: boolean;
}

interface TidesOnPassage {
  /** In the order of the waypoints, then of their times. */
  turns: TideOnPassage[];
  /** "none" where no tide is known, "off" where no tide service answers. */
  state: 'waiting' | 'ready' | 'none' | 'off';
}

const WAITING: TidesOnPassage = { turns: [], state: 'waiting' };

/** High and low water at each waypoint around the time when the boat is there. */
export function useTidesOnPassage(
  { departureMs, legs }: Passage,
  waypoints: readonly RoutePoint[],
): TidesOnPassage {
  const [tides, setTides] = useState(WAITING);
  const timesMs = [departureMs, ...legs.map(({ endMs }) => endMs)];
  const requestKey = JSON.stringify(waypoints.map(({ lat, lng }, i) => [lat, lng, timesMs[i]]));
  useEffect(() => {
    let isCancelled = false;
    const fetchTides = async () => {
      const places: [lat: number, lng: number, timeMs: number][] = JSON.parse(requestKey);
      const turns: TideOnPassage[] = [];
      let state: TidesOnPassage['state'] = 'none';
      for (const [waypointIndex, [lat, lng, timeMs]] of places.entries()) {
        const tide = await fetchLocalTidePrediction(lat, lng, timeMs - AROUND_MS, timeMs + AROUND_MS);
        if (isCancelled) return;
        if (!tide) {
          state = 'off';
          break;
        }
        if (tide.remark) continue; // hours off, and there is no room to say so
        const isAbout = tide.station?.is_elsewhere === true;
        turns.push(...tideTurns(heightsOf(tide)).map((turn) => ({ ...turn, waypointIndex, isAbout })));
      }
      setTides({ turns, state: turns.length > 0 ? 'ready' : state });
    };
    const pause = setTimeout(() => void fetchTides(), PAUSE_MS);
    return () => {
      isCancelled = true;
      clearTimeout(pause);
    };
  }, [requestKey]);
  return tides;
}
