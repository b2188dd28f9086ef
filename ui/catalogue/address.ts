/*
 * Keeps the address and the selected passage in step: the address is read once at the start, and
 * later changes of the selection are written back.
 */
import { onChangeOf } from '../core/kit/reportFaults';
import { decodeSharedRoute } from '../planning/routes/shareLink';
import { useSelectedPassageRoute } from './selection';

/** Opens the passage that the page's address names, and keeps the chosen one there. Returns the clean-up. */
export function followAddress(): () => void {
  // A share that cannot be decoded does not hold back the route.
  const { routeId, variantId, share } = readCatalogUrlParams();
  // A route that somebody shares comes first.
  if (routeId && !(share && decodeSharedRoute(share)))
    void import('./choose').then(({ selectCatalogRoute }) => selectCatalogRoute(routeId, variantId));
  return onChangeOf(useSelectedPassageRoute, (now, before) => {
    const { selectedRouteId, selectedVariantId } = now;
    // Other changes in the store leave the address alone.
    if (selectedRouteId !== before.selectedRouteId || selectedVariantId !== before.selectedVariantId)
      writeCatalogUrlParams(selectedRouteId, selectedVariantId);
  });
}

function readCatalogUrlParams() {
  const query = new URLSearchParams(location.search);
  return { routeId: query.get('route'), variantId: query.get('variant'), share: query.get('share') };
}

function writeCatalogUrlParams(route: string | null, variant: string | null) {
  // Spreading null adds nothing, and a variant is written only together with its route.
  const query = new URLSearchParams({ ...(route && { route }), ...(route && variant && { variant }) });
  // Replacing the entry keeps the browser's back button free of selections.
  history.replaceState(null, '', location.pathname + (route ? `?${query}` : ''));
}
