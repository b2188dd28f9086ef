import landUrl from '../../../data/land.bin?url';

/** Loads the built-in coastline, which takes 7 MB. */
export async function loadCoast(): Promise<Uint8Array> {
  // Tests and tools run outside a browser, and read the file from the disk.
  if (import.meta.env.SSR) return (await import('../../../common/land/readLand')).readCoast();
  const response = await fetch(landUrl);
  if (!response.ok || !response.body) throw new Error(`land.bin: HTTP ${response.status}`);
  const unpacked = new Response(response.body.pipeThrough(new DecompressionStream('gzip')));
  return new Uint8Array(await unpacked.arrayBuffer());
}
