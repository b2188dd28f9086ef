import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import { showTab } from '../../core/session/useSidebar';

/** Ids of the sidebar's tabs that list harbours and community points. */
export const HARBOURS_TAB = 'destinations/poi/harbours';
export const COMMUNITY_TAB = 'destinations/poi/community';

/** A town on the coast, which the search has found. */
export interface Town extends LatLng {
  name: string;
  /** Two letters. */
  country: string;
  region?: string;
}

/** For each list of the sidebar, the id of the place whose page is open; null while the list itself is shown. */
interface OpenPlaces {
  /** Towns aren't in the list of harbours, so they have no id. */
  harbour: string | Town | null;
  community: string | null;
}

export const useOpenPlaces = create<OpenPlaces>()(() => ({ harbour: null, community: null }));

/** Returns from a place's page to its list. */
export const closePlace = (list: keyof OpenPlaces) => useOpenPlaces.setState({ [list]: null });

/** Opens the page of a built-in place, or of one of the sailor's own, in the sidebar. */
export function openHarbour(id: string) {
  useOpenPlaces.setState({ harbour: id });
  showTab(HARBOURS_TAB);
}

/** Opens the page of a town in the sidebar. */
export function openTown(town: Town) {
  useOpenPlaces.setState({ harbour: town });
  showTab(HARBOURS_TAB);
}

/** Opens the page of a community point in the sidebar. */
export function openCommunityPoint(id: string) {
  useOpenPlaces.setState({ community: id });
  showTab(COMMUNITY_TAB);
}
