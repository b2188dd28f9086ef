import { useEffect } from 'react';
import { loadCommunityPoints, useCommunityPoints } from './activeCaptain';

/** Whether this installation has any community points. Looks for them. */
export function useHasCommunityPoints(): boolean {
  useEffect(() => void loadCommunityPoints(), []);
  return useCommunityPoints((s) => s.pois.length > 0);
}
