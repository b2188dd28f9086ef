import { createRequire } from 'node:module';
import { buildLandMask } from './landMask';
import { type LandTopology, landRings, type Ring } from './landRings';
import { adoptLand, isLandReady } from './landTest';

/** The shores of Natural Earth 1:10m from the installed package, for Node: the host, tests and tools. */
export function readLandRings(): Ring[] {
  const topology: LandTopology = createRequire(import.meta.url)('world-atlas/land-10m.json');
  return landRings(topology);
}

/** Makes the land tests answer in this thread. The first call takes half a second, and 100 MB for good. */
export function readLand() {
  if (!isLandReady()) adoptLand(buildLandMask(readLandRings()));
}
