import { useMemo } from 'react';
import { ROUTE_REGIONS } from '../../geo/climate/routeRegions';
import { findRouteById } from '../passages';
import { variantOf } from '../selectCatalogRoute';
import { useSelectedPassageRoute } from '../useSelectedPassageRoute';
import type { DrawnWay } from './paintWays';
import { WaysOnChart } from './WaysOnChart';

/** Colours of the variants that are compared with the chosen one. */
const VARIANT_COMPARE_COLORS = ['#f59e0b', '#10b981', '#f43f5e', '#a78bfa', '#06b6d4', '#fb923c'];

/** Map layer: the chosen variant of the open passage, with the others for comparison if `showAllVariants` is set. */
export function RouteVariantLayer() {
  const { selectedRouteId, selectedVariantId, showAllVariants } = useSelectedPassageRoute();
  const ways = useMemo(() => {
    const route = findRouteById(selectedRouteId);
    const chosen = route && variantOf(route, selectedVariantId);
    if (!chosen) return [];
    const others = showAllVariants ? route.variants.filter((variant) => variant !== chosen) : [];
    const { color } = ROUTE_REGIONS[route.region];
    return [
      ...others.map((variant, i): DrawnWay => {
        const colour = VARIANT_COMPARE_COLORS[i % VARIANT_COMPARE_COLORS.length] ?? color;
        return { variant, colour, label: variant.id, isChosen: false };
      }),
      { variant: chosen, colour: color, label: others.length > 0 ? chosen.id : '', isChosen: true },
    ];
  }, [selectedRouteId, selectedVariantId, showAllVariants]);
  return <WaysOnChart ways={ways} />;
}
