/** How it stands with the pictures and texts that an installation keeps on board. */
export interface AssetSyncStatus {
  phase: 'idle' | 'checking' | 'downloading' | 'extracting' | 'ready' | 'error';
  message: readonly [english: string, french: string];
  /** Where they are served; null while they aren't. */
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
