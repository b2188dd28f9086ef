import { useEffect } from 'react';
import { create } from 'zustand';
import { breather } from '../../core/breather';
import { readInstalledFile } from '../../core/net/installedFile';
import { parseRegulationZone, type RegulationZone } from './regulationZone';

/** Empty as the program comes: the regulations belong to their publisher. */
const FILE = 'pingRegulations.json';

export const useRegulationZones = create<{ zones: readonly RegulationZone[] }>()(() => ({ zones: [] }));

async function load(): Promise<boolean> {
  const records = await readInstalledFile(FILE);
  if (!Array.isArray(records)) return false;
  const pause = breather();
  const zones: RegulationZone[] = [];
  for (const [i, record] of records.entries()) {
    await pause();
    const zone = parseRegulationZone(record, i);
    if (zone) zones.push(zone);
  }
  useRegulationZones.setState({ zones });
  return true;
}

let loading: Promise<boolean> | null = null;

/** What didn't come is asked for again at the next use. */
export async function loadRegulationZones(): Promise<void> {
  loading ??= load();
  if (!(await loading)) loading = null;
}

/** Whether this installation has any regulations. */
export const isRegulationDataAvailable = () => useRegulationZones.getState().zones.length > 0;

/** The same for a view. Looks for them. */
export function useIsRegulationDataAvailable(): boolean {
  useEffect(() => void loadRegulationZones(), []);
  return useRegulationZones(isRegulationDataAvailable);
}
