import { create } from 'zustand';

export const PASSAGES_TAB = 'destinations/catalog';
export const VOYAGES_TAB = 'destinations/davivus';

interface Selection {
  /** Of the passage that is open in its list and drawn on the chart. */
  selectedRouteId: string | null;
  /** Its usual way without one. */
  selectedVariantId: string | null;
  /** Its other ways are drawn too. */
  showAllVariants: boolean;
  /** Of the voyage that is open and drawn. */
  selectedDavivuId: string | null;
}

/** What is chosen from the catalogue. Loads at the start, so it holds no more than the identifiers. */
export const useSelectedPassageRoute = create<Selection>()(() => ({
  selectedRouteId: null,
  selectedVariantId: null,
  showAllVariants: false,
  selectedDavivuId: null,
}));

export const selectRoute = (selectedRouteId: string, selectedVariantId: string | null = null) =>
  useSelectedPassageRoute.setState({ selectedRouteId, selectedVariantId, showAllVariants: false });

export const clearRoute = () =>
  useSelectedPassageRoute.setState({
    selectedRouteId: null,
    selectedVariantId: null,
    showAllVariants: false,
  });

export const clearDavivu = () => useSelectedPassageRoute.setState({ selectedDavivuId: null });
