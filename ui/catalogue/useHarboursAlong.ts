import { create } from 'zustand';
import type { ActiveCaptainPoi } from '../harbours/community/activeCaptain';
import type { PilotPlace } from '../harbours/pilot/pilotPlaces';

interface HarboursAlong {
  harbours: readonly PilotPlace[];
  community: readonly ActiveCaptainPoi[];
}

export const NO_HARBOURS_ALONG: HarboursAlong = { harbours: [], community: [] };

/** The harbours in the open list of `HarboursAlong`, for the chart. Empty while no list is open. */
export const useHarboursAlong = create<HarboursAlong>()(() => NO_HARBOURS_ALONG);
