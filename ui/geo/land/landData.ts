import landUrl from 'world-atlas/land-10m.json?url';
import { landRings, type Ring } from '../../../common/land/landRings';

/** The shores of Natural Earth 1:10m: 0.8 MB to load, so only when somebody asks for them. */
export async function loadLandRings(): Promise<Ring[]> {
  if (import.meta.env.SSR) return (await import('../../../common/land/readLand')).readLandRings();
  const answer = await fetch(landUrl);
  if (!answer.ok) throw new Error(`land-10m.json: HTTP ${answer.status}`);
  return landRings(await answer.json());
}
