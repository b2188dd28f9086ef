import * as v from 'valibot';
import { create } from 'zustand';
import { withoutAccents } from '../../common/withoutAccents';
import { loadOnce } from '../core/loadOnce';
import { readInstalledFile } from '../core/net/installedFile';

const Paths = v.fallback(v.array(v.string()), []);

/**
 * Paths of the installed photos, by the country's id, such as "greece". The photos of its ports are listed by the keys that
 * `slugifyPortName` returns.
 */
const DestinationsManifest = v.record(
  v.string(),
  v.object({ images: Paths, ports: v.fallback(v.record(v.string(), Paths), {}) }),
);
type DestinationsManifest = v.InferOutput<typeof DestinationsManifest>;

export const useDestinationPhotos = create<{ manifest: DestinationsManifest }>()(() => ({ manifest: {} }));

/** Reads the list of installed photos. A missing or faulty list means that there are none. */
export const loadDestinationsManifest = loadOnce(async () => {
  const result = v.safeParse(DestinationsManifest, await readInstalledFile('destinations/manifest.json'));
  if (result.success) useDestinationPhotos.setState({ manifest: result.output });
});

/** Returns a port's key in the manifest: "St John's" becomes "st-johns". */
export const slugifyPortName = (name: string) =>
  withoutAccents(name)
    .replace(/['`]/g, '')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
