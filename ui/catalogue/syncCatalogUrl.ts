import { onChangeOf } from '../core/kit/reportFaults';
import { decodeSharedRoute } from '../planning/routes/shareLink';
import { useSelectedPassageRoute } from './useSelectedPassageRoute';

/** Opens the passage named in the URL, then keeps the URL up to date with the chosen one. Returns the clean-up. */
export function syncCatalogUrl(): () => void {
  const { routeId, variantId, share } = readCatalogUrlParams();
  // A shared route in the same URL has priority.
  if (routeId && !(share && decodeSharedRoute(share)))
    void import('./selectCatalogRoute').then(({ selectCatalogRoute }) =>
      selectCatalogRoute(routeId, variantId),
    );
  return onChangeOf(useSelectedPassageRoute, (selection, previous) => {
    const { selectedRouteId, selectedVariantId } = selection;
    if (selectedRouteId !== previous.selectedRouteId || selectedVariantId !== previous.selectedVariantId)
      writeCatalogUrlParams(selectedRouteId, selectedVariantId);
  });
}

function readCatalogUrlParams() {
  const query = new URLSearchParams(location.search);
  return { routeId: query.get('route'), variantId: query.get('variant'), share: query.get('share') };
}

function writeCatalogUrlParams(route: string | null, variant: string | null) {
  const query = new URLSearchParams({ ...(route && { route }), ...(route && variant && { variant }) });
  history.replaceState(null, '', location.pathname + (route ? `?${query}` : ''));
}
