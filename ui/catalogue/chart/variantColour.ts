import { ROUTE_REGIONS } from '../../geo/climate/routeRegions';
import type { CruisingRoute, RouteVariant } from '../passages';

/** Colours of the variants that are compared with the chosen one. */
const VARIANT_COMPARE_COLORS = ['#f59e0b', '#10b981', '#f43f5e', '#a78bfa', '#06b6d4', '#fb923c'];

/** The colour of a variant's line while all variants of a passage are compared. The chosen one has that of its region. */
export function variantColour(
  { variants, region }: CruisingRoute,
  chosen: RouteVariant,
  variant: RouteVariant,
): string {
  const regionColour = ROUTE_REGIONS[region].color;
  if (variant === chosen) return regionColour;
  const index = variants.filter((other) => other !== chosen).indexOf(variant);
  return VARIANT_COMPARE_COLORS[index % VARIANT_COMPARE_COLORS.length] ?? regionColour;
}
