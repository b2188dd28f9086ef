import { useEffect } from 'react';
import { loadCommunityPoints, useCommunityPoints } from './activeCaptain';

/**
 * Loads the community points, places that sailors have recorded in ActiveCaptain, and returns whether this installation has any.
 */
export function useHasCommunityPoints(): boolean {
  useEffect(() => void loadCommunityPoints(), []);
  return useCommunityPoints((s) => s.pois.length > 0);
}
