import { create } from 'zustand';

export const PASSAGES_TAB = 'destinations/catalog';
export const VOYAGES_TAB = 'destinations/davivus';

interface Selection {
  /** Id of the open passage, which is also drawn on the chart. */
  selectedRouteId: string | null;
  /** Id of its chosen variant; null for the usual one. */
  selectedVariantId: string | null;
  /** Whether its other variants are drawn too. */
  showAllVariants: boolean;
  /** Id of the open voyage, which is also drawn. The code calls a long voyage a "davivu". */
  selectedDavivuId: string | null;
}

/** What is chosen in the catalogue. Holds only ids, because it loads with the page, before the catalogue itself. */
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
