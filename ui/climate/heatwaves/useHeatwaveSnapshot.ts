import { useEffect, useState } from 'react';
import { asyncEffect } from '../../core/asyncEffect';
import { loadOnce } from '../../core/loadOnce';
import { memoizeLast } from '../../core/memoizeLast';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useHostStatus } from '../../core/net/useHostStatus';
import { fetchClimateJson } from '../climateFiles';
import { HeatwaveSnapshot, isPastHeatwaves } from './heatwaves';

type FileDates = { mhwDate: string | null; mhwUpdatedAt: string | null };
/** Key of the heatwave file that the host has stored. Changes whenever the host has written a new file. */
const editionOf = (status?: FileDates | null) => `${status?.mhwDate} ${status?.mhwUpdatedAt}`;

/** Reads each edition only once for all callers. A read without a result is repeated by the next call. */
const readerOf = memoizeLast((_edition: string) =>
  loadOnce(
    () => fetchClimateJson('mhw/current.json', HeatwaveSnapshot),
    (snapshot) => snapshot !== null,
  ),
);
const fetchMarineHeatwaveSnapshot = (edition: string) => readerOf(edition)();

/** The newest stored data on marine heatwaves, for code outside a view. Null if there are none, or if they are too old. */
export async function recentHeatwaves(): Promise<HeatwaveSnapshot | null> {
  const status = await desktopBridge()
    ?.climateData.getStatus()
    .catch(() => undefined);
  const snapshot = await fetchMarineHeatwaveSnapshot(editionOf(status));
  return snapshot && !isPastHeatwaves(snapshot, Date.now()) ? snapshot : null;
}

/** The newest stored data on marine heatwaves; null if there are none, undefined while they load. */
export function useHeatwaveSnapshot(): HeatwaveSnapshot | null | undefined {
  const status = useHostStatus(desktopBridge()?.climateData);
  const [snapshot, setSnapshot] = useState<HeatwaveSnapshot | null>();
  const edition = editionOf(status);
  const isFetching = status?.state === 'checking' || status?.state === 'updating';
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        const newest = await fetchMarineHeatwaveSnapshot(edition);
        if (!signal.aborted) setSnapshot(newest);
      }),
    [edition],
  );
  return snapshot === null && isFetching ? undefined : snapshot;
}
