import { useEffect, useState } from 'react';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useHostStatus } from '../../core/net/useHostStatus';
import { fetchClimateJson } from '../climateFiles';
import { HeatwaveSnapshot, isPastHeatwaves } from './heatwaves';

/** The one that was read last; several views show the same. */
let newest: { edition: string; snapshot: Promise<HeatwaveSnapshot | null> } | null = null;

type Dated = { mhwDate: string | null; mhwUpdatedAt: string | null };
const editionOf = (status?: Dated | null) => `${status?.mhwDate} ${status?.mhwUpdatedAt}`;

function fetchMarineHeatwaveSnapshot(edition: string): Promise<HeatwaveSnapshot | null> {
  if (newest?.edition === edition) return newest.snapshot;
  const snapshot = fetchClimateJson('mhw/current.json', HeatwaveSnapshot);
  newest = { edition, snapshot };
  // What couldn't be read is tried again.
  void snapshot.then((found) => {
    if (!found && newest?.snapshot === snapshot) newest = null;
  });
  return snapshot;
}

/** Those of today, for code without a view; null when what is on board is older. */
export async function heatwavesOfToday(): Promise<HeatwaveSnapshot | null> {
  const status = await desktopBridge()
    ?.climateData.getStatus()
    .catch(() => undefined);
  const snapshot = await fetchMarineHeatwaveSnapshot(editionOf(status));
  return snapshot && !isPastHeatwaves(snapshot, Date.now()) ? snapshot : null;
}

/** The newest heatwaves on board; null without any, undefined while they are read. */
export function useHeatwaveSnapshot(): HeatwaveSnapshot | null | undefined {
  const status = useHostStatus(desktopBridge()?.climateData);
  const [snapshot, setSnapshot] = useState<HeatwaveSnapshot | null>();
  const edition = editionOf(status);
  const isFetching = status?.state === 'checking' || status?.state === 'updating';
  useEffect(() => {
    let isStale = false;
    void fetchMarineHeatwaveSnapshot(edition).then((found) => isStale || setSnapshot(found));
    return () => {
      isStale = true;
    };
  }, [edition]);
  return snapshot === null && isFetching ? undefined : snapshot;
}
