import { inflateRawSync } from 'node:zlib';
import packedLand from '../../data/land.bin?inline';
import { buildWithDangers } from './dangers';
import type { Ring } from './landRings';
import { adoptLand, isLandReady } from './landTest';
import { unpackLand } from './packedLand';

/** Reads the built-in coastline. Only for Node: the host, tests and tools. */
export function readLandRings(): Ring[] {
  const packed = Buffer.from(packedLand.slice(packedLand.indexOf(',')), 'base64');
  return unpackLand(inflateRawSync(packed));
}

/** Loads the land for this thread. The first call takes a second and 100 MB of memory. */
export function readLand() {
  if (!isLandReady()) adoptLand(buildWithDangers(readLandRings()));
}
