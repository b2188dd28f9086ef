import landUrl from 'world-atlas/land-10m.json?url';
import { landRings, type Ring } from '../../../common/land/landRings';

/** Loads the detailed coastlines (Natural Earth 1:10m, 0.8 MB compressed). */
export async function loadLandRings(): Promise<Ring[]> {
  // Tests and tools run outside a browser, and read the file from the disk.
  if (import.meta.env.SSR) return (await import('../../../common/land/readLand')).readLandRings();
  const response = await fetch(landUrl);
  if (!response.ok) throw new Error(`land-10m.json: HTTP ${response.status}`);
  return landRings(await response.json());
}
