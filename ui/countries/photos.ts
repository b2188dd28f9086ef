import * as v from 'valibot';
import { create } from 'zustand';
import { withoutAccents } from '../../common/withoutAccents';
import { readInstalledFile } from '../core/net/installedFile';

const Paths = v.fallback(v.array(v.string()), []);

/** An installation's own photos, by the guide's id; those of its ports by their slugs. */
const DestinationsManifest = v.record(
  v.string(),
  v.object({ images: Paths, ports: v.fallback(v.record(v.string(), Paths), {}) }),
);
type DestinationsManifest = v.InferOutput<typeof DestinationsManifest>;

export const useDestinationPhotos = create<{ manifest: DestinationsManifest }>()(() => ({ manifest: {} }));

let loading: Promise<void> | undefined;

/** Without a manifest that can be read there are no photos. */
export function loadDestinationsManifest(): Promise<void> {
  loading ??= readInstalledFile('destinations/manifest.json').then((file) => {
    const read = v.safeParse(DestinationsManifest, file);
    if (read.success) useDestinationPhotos.setState({ manifest: read.output });
  });
  return loading;
}

/** "Republic of Cyprus: Larnaca" is "republic-of-cyprus-larnaca", "St John's" is "st-johns". */
export const slugifyPortName = (name: string) =>
  withoutAccents(name)
    .replace(/['`]/g, '')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
