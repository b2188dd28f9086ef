import type { Ring } from '../../../common/land/landRings';
import { unpackLand } from '../../../common/land/packedLand';
import landUrl from '../../../data/land.bin?url';

/** Loads the detailed coastlines, which take 6 MB. */
export async function loadLandRings(): Promise<Ring[]> {
  // Tests and tools run outside a browser, and read the file from the disk.
  if (import.meta.env.SSR) return (await import('../../../common/land/readLand')).readLandRings();
  const response = await fetch(landUrl);
  if (!response.ok || !response.body) throw new Error(`land.bin: HTTP ${response.status}`);
  const unpacked = new Response(response.body.pipeThrough(new DecompressionStream('deflate-raw')));
  return unpackLand(new Uint8Array(await unpacked.arrayBuffer()));
}
