import { createRequire } from 'node:module';
import { buildLandMask } from './landMask';
import { type LandTopology, landRings, type Ring } from './landRings';
import { adoptLand, isLandReady } from './landTest';

/** Reads the coastline from the package `world-atlas`. Only for Node: the host, tests and tools. */
export function readLandRings(): Ring[] {
  const topology: LandTopology = createRequire(import.meta.url)('world-atlas/land-10m.json');
  return landRings(topology);
}

/** Loads the land for this thread. The first call takes half a second and 100 MB of memory. */
export function readLand() {
  if (!isLandReady()) adoptLand(buildLandMask(readLandRings()));
}
