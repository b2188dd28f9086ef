/**
 * Progress of the download of guides: bundles of images and texts from the asset server in `config/services.json`, if one is
 * set there. The host serves them to the page, also without a network.
 */
export interface AssetSyncStatus {
  phase: 'idle' | 'checking' | 'downloading' | 'extracting' | 'ready' | 'error';
  message: readonly [english: string, french: string];
  /** Base URL at which the host serves the guides; null while it doesn't serve them. */
  endpoint: string | null;
  /** Number of published bundles, and of those that are on this computer. */
  totalBundles?: number;
  completedBundles?: number;
  /** Bytes of the bundles that have to be downloaded. */
  totalBytesNeeded?: number;
  totalBytesReceived?: number;
  /** The bundle that is being downloaded or unpacked. */
  currentBundle?: string;
  currentBytesReceived?: number;
  currentBytesTotal?: number;
}
