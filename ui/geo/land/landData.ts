import landUrl from 'world-atlas/land-10m.json?url';
import { type LandTopology, landRings, type Ring } from './landRings';

async function loadTopology(): Promise<LandTopology> {
  if (import.meta.env.SSR) {
    // In Node, for tests and tools, it is a file.
    const { createRequire } = await import('node:module');
    return createRequire(import.meta.url)('world-atlas/land-10m.json');
  }
  const answer = await fetch(landUrl);
  if (!answer.ok) throw new Error(`land-10m.json: HTTP ${answer.status}`);
  return answer.json();
}

/** The shores of Natural Earth 1:10m: 0.8 MB to load, so only when somebody asks for them. */
export async function loadLandRings(): Promise<Ring[]> {
  return landRings(await loadTopology());
}
