import { create } from 'zustand';
import { showTab } from '../../core/session/useSidebar';

export const HARBOURS_TAB = 'destinations/poi/harbours';
export const COMMUNITY_TAB = 'destinations/poi/community';

interface OpenPlaces {
  /** Of the place whose page stands over its list; null while the list is seen. */
  harbour: string | null;
  community: string | null;
}

export const useOpenPlaces = create<OpenPlaces>()(() => ({ harbour: null, community: null }));

export const closePlace = (list: keyof OpenPlaces) => useOpenPlaces.setState({ [list]: null });

export function openHarbour(id: string) {
  useOpenPlaces.setState({ harbour: id });
  showTab(HARBOURS_TAB);
}

export function openCommunityPoint(id: string) {
  useOpenPlaces.setState({ community: id });
  showTab(COMMUNITY_TAB);
}
