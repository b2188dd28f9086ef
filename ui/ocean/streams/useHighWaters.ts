import { useCallback, useEffect, useState } from 'react';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { asyncEffect } from '../../core/asyncEffect';
import { fetchLocalTidePrediction, heightsOf } from '../tides/tideService';
import { tideTurns } from '../tides/tideTurns';
import { useTideService } from '../tides/useTideService';
import { BREST, type TidalStreamAtlasPoint } from './atlas';
import { brestTideAt } from './brestTide';

type Port = Pick<TidalStreamAtlasPoint, 'ref' | 'refAt'>;

/**
 * Margin before and after a day. It includes the high waters just outside the day, which can be the nearest ones to its
 * first and last hours.
 */
const MARGIN_MS = 14 * HOUR_MS;
const MAX_HOUR = 6;

async function highWatersOf({ refAt: [lat, lng] }: Port, dayMs: number): Promise<number[]> {
  const tide = await fetchLocalTidePrediction(lat, lng, dayMs - MARGIN_MS, dayMs + DAY_MS + MARGIN_MS);
  const heights = tide ? heightsOf(tide) : [];
  return tideTurns(heights).flatMap(({ isHigh, timeMs }) => (isHigh ? timeMs : []));
}

/** Whole hours from the nearest high water, -6 to 6; null when the nearest is more than seven hours away. */
export function hourFromHighWater(timeMs: number, highWaters: readonly number[]): number | null {
  const hours = highWaters.map((highMs) => (timeMs - highMs) / HOUR_MS);
  const nearest = hours.toSorted((a, b) => Math.abs(a) - Math.abs(b))[0];
  if (nearest === undefined || Math.abs(nearest) > MAX_HOUR + 1) return null;
  return Math.max(-MAX_HOUR, Math.min(MAX_HOUR, Math.round(nearest))) + 0; // turns -0 into 0
}

interface HighWaters {
  /** Whole hours from high water at a port, by default at the time of the request; null when unknown. For other times of the same day. */
  hourAt: (port: string, atMs?: number) => number | null;
  isLoading: boolean;
}

/** The hours from high water at reference ports. All but Brest need the tide service. */
export function useHighWaters(ports: readonly Port[], timeMs: number): HighWaters {
  const service = useTideService();
  const dayMs = Math.floor(timeMs / DAY_MS) * DAY_MS;
  const [highWatersByPort, setHighWatersByPort] = useState<ReadonlyMap<string, readonly number[]>>(new Map());
  const [isAsking, setAsking] = useState(false);
  useEffect(() => {
    const portsToAsk = new Map(ports.map((port) => [port.ref, port]));
    portsToAsk.delete(BREST);
    setAsking(false); // a request that was under way has been aborted
    if (service !== 'online' || portsToAsk.size === 0) return;
    return asyncEffect(async (signal) => {
      setAsking(true);
      const entries = await Promise.all(
        [...portsToAsk.values()].map(async (port) => [port.ref, await highWatersOf(port, dayMs)] as const),
      );
      if (signal.aborted) return;
      setHighWatersByPort(new Map(entries));
      setAsking(false);
    });
  }, [ports, dayMs, service]);
  const hourAt = useCallback(
    (port: string, atMs = timeMs) => {
      if (port !== BREST) return hourFromHighWater(atMs, highWatersByPort.get(port) ?? []);
      const { highMs, nextHighMs } = brestTideAt(atMs);
      return hourFromHighWater(atMs, [highMs, nextHighMs]);
    },
    [highWatersByPort, timeMs],
  );
  return { hourAt, isLoading: isAsking || service === 'undecided' || service === 'starting' };
}
