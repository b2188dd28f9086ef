import { create } from 'zustand';
import type { ActiveCaptainPoi } from '../harbours/community/activeCaptain';
import type { PilotPlace } from '../harbours/pilot/pilotPlaces';

interface ListedHarbours {
  harbours: readonly PilotPlace[];
  /** Places that the users of ActiveCaptain describe. */
  community: readonly ActiveCaptainPoi[];
}

export const NO_HARBOURS_ALONG: ListedHarbours = { harbours: [], community: [] };

/** The harbours listed by the `<HarboursAlong>` view, to draw them on the chart. Empty while that view is closed. */
export const useHarboursAlong = create<ListedHarbours>()(() => NO_HARBOURS_ALONG);
