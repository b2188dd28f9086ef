import { useMemo } from 'react';
import { ROUTE_REGIONS } from '../../geo/climate/routeRegions';
import { variantOf } from '../choose';
import { findRouteById } from '../passages';
import { useSelectedPassageRoute } from '../selection';
import type { DrawnWay } from './paintWays';
import { WaysOnChart } from './WaysOnChart';

/** For the other ways of a passage, in turn. */
const VARIANT_COMPARE_COLORS = ['#f59e0b', '#10b981', '#f43f5e', '#a78bfa', '#06b6d4', '#fb923c'];

/** The chosen way of the opened passage, and its other ways when they are asked for. */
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
