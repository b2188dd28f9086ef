import { useEffect } from 'react';
import { create } from 'zustand';
import { breather } from '../../core/breather';
import { loadOnce } from '../../core/loadOnce';
import { readInstalledFile } from '../../core/net/installedFile';
import { parseRegulationZone, type RegulationZone } from './regulationZone';

/**
 * The file with the regulations, exported from PING, a service of the French hydrographic office. It isn't part of the program,
 * because the data belong to their publisher, but can be added.
 */
const FILE = 'pingRegulations.json';

/** The French maritime regulations. Empty without the file. */
export const useRegulationZones = create<{ zones: readonly RegulationZone[] }>()(() => ({ zones: [] }));

/** Reads the regulations into the store. Returns false if there is no valid file. */
async function readZones(): Promise<boolean> {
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

/** Loads the regulations into the store, once. A missing file is looked for again at the next call. */
export const loadRegulationZones = loadOnce(readZones, (isRead) => isRead);

/** Whether this installation has any regulations. */
export const isRegulationDataAvailable = () => useRegulationZones.getState().zones.length > 0;

/** Loads the regulations, and returns whether this installation has any. */
export function useIsRegulationDataAvailable(): boolean {
  useEffect(() => void loadRegulationZones(), []);
  return useRegulationZones(isRegulationDataAvailable);
}
