import { useCallback, useEffect, useState } from 'react';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { asyncEffect } from '../../core/asyncEffect';
import { fetchLocalTidePrediction, heightsOf } from '../tides/tideService';
import { tideTurns } from '../tides/tideTurns';
import { useTideService } from '../tides/useTideService';
import { BREST, type TidalStreamAtlasPoint } from './atlas';
import { brestTideAt } from './brestTide';

type Port = Pick<TidalStreamAtlasPoint, 'ref' | 'refAt'>;

/** The high water before a day and the one after it belong to its first and last hours. */
const AROUND_MS = 14 * HOUR_MS;
const FARTHEST_HOUR = 6;

async function highWatersOf({ refAt: [lat, lng] }: Port, dayMs: number): Promise<number[]> {
  const tide = await fetchLocalTidePrediction(lat, lng, dayMs - AROUND_MS, dayMs + DAY_MS + AROUND_MS);
  const heights = tide ? heightsOf(tide) : [];
  return tideTurns(heights).flatMap(({ isHigh, timeMs }) => (isHigh ? timeMs : []));
}

/** Whole hours from the nearest high water, -6 to 6; null when there is none so near. */
export function hourFromHighWater(timeMs: number, highWaters: readonly number[]): number | null {
  const hours = highWaters.map((highMs) => (timeMs - highMs) / HOUR_MS);
  const nearest = hours.toSorted((a, b) => Math.abs(a) - Math.abs(b))[0];
  if (nearest === undefined || Math.abs(nearest) > FARTHEST_HOUR + 1) return null;
  return Math.max(-FARTHEST_HOUR, Math.min(FARTHEST_HOUR, Math.round(nearest))) + 0; // never -0
}

interface HighWaters {
  /** Null where high water isn't known. */
  hourAt: (port: string) => number | null;
  isLoading: boolean;
}

/** What hour it is from high water at some ports. Others than Brest are known while the tide service answers. */
export function useHighWaters(ports: readonly Port[], timeMs: number): HighWaters {
  const service = useTideService();
  const dayMs = Math.floor(timeMs / DAY_MS) * DAY_MS;
  const [known, setKnown] = useState<ReadonlyMap<string, readonly number[]>>(new Map());
  const [isAsking, setAsking] = useState(false);
  useEffect(() => {
    const others = new Map(ports.map((port) => [port.ref, port]));
    others.delete(BREST);
    if (service !== 'online' || others.size === 0) return;
    return asyncEffect(async (signal) => {
      setAsking(true);
      const found = await Promise.all(
        [...others.values()].map(async (port) => [port.ref, await highWatersOf(port, dayMs)] as const),
      );
      if (signal.aborted) return;
      setKnown(new Map(found));
      setAsking(false);
    });
  }, [ports, dayMs, service]);
  const hourAt = useCallback(
    (port: string) => {
      if (port !== BREST) return hourFromHighWater(timeMs, known.get(port) ?? []);
      const { highMs, nextHighMs } = brestTideAt(timeMs);
      return hourFromHighWater(timeMs, [highMs, nextHighMs]);
    },
    [known, timeMs],
  );
  return { hourAt, isLoading: isAsking || service === 'undecided' || service === 'starting' };
}
