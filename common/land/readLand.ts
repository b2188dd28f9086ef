import { gunzipSync } from 'node:zlib';
import packedLand from '../../data/land.bin?inline';
import { withDangers } from './dangers';
import type { Ring } from './landRings';
import { adoptLand, isLandReady } from './landTest';
import { openLand } from './packedLand';

export const readCoast = () => gunzipSync(Buffer.from(packedLand.slice(packedLand.indexOf(',')), 'base64'));

/** Reads the built-in coastline. Only for Node: the host, tests and tools. */
export const readLandRings = (): Ring[] => openLand(readCoast()).rings();

/** Loads the land for this thread. */
export function readLand() {
  if (!isLandReady()) adoptLand(withDangers(readCoast()));
}
