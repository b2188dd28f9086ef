/** Sync status of the pictures and texts that an installation publishes. */
export interface AssetSyncStatus {
  phase: 'idle' | 'checking' | 'downloading' | 'extracting' | 'ready' | 'error';
  message: readonly [english: string, french: string];
  /** Base URL they are served from; null while they aren't served. */
  endpoint: string | null;
  /** Published, and of these here already. */
  totalBundles?: number;
  completedBundles?: number;
  /** Of the bundles to fetch. */
  totalBytesNeeded?: number;
  totalBytesReceived?: number;
  /** Being fetched or unpacked. */
  currentBundle?: string;
  currentBytesReceived?: number;
  currentBytesTotal?: number;
}
