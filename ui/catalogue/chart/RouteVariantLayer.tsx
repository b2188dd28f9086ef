/*
 * Turns the selection in `useSelectedPassageRoute` into lines for `WaysOnChart`; it keeps no state
 * of its own.
 */
import { useMemo } from 'react';
import { findRouteById } from '../passages';
import { variantOf } from '../selectCatalogRoute';
import { useSelectedPassageRoute } from '../useSelectedPassageRoute';
import type { DrawnWay } from './paintWays';
import { variantColour } from './variantColour';
import { WaysOnChart } from './WaysOnChart';

/** Map layer: the chosen variant of the open passage, with the others for comparison if `showAllVariants` is set. */
export function RouteVariantLayer() {
  const { selectedRouteId, selectedVariantId, showAllVariants } = useSelectedPassageRoute();
  const ways = useMemo(() => {
    const route = findRouteById(selectedRouteId);
    const chosen = route && variantOf(route, selectedVariantId);
    if (!chosen) return [];
    // Comparing by identity works because `variantOf` returns an element of `route.variants`, not
    // a copy.
    const others = showAllVariants ? route.variants.filter((variant) => variant !== chosen) : [];
    return [chosen, ...others].map((variant): DrawnWay => {
      const colour = variantColour(route, chosen, variant);
      // A single line needs no label to tell it apart; its tooltip still shows the id, because
      // `WaysOnChart` falls back to it.
      return { variant, colour, label: others.length > 0 ? variant.id : '', isChosen: variant === chosen };
    });
  }, [selectedRouteId, selectedVariantId, showAllVariants]);
  return <WaysOnChart ways={ways} />;
}
