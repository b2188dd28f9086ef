import { createKindFilter } from '../../core/map/places/kindFilter';
import type { PlaceKind } from '../../core/map/places/place';
import { PROTECTED_AREA_CATEGORIES, type ProtectedAreaCategory } from './protectedArea';
import { ampLegend as texts } from './texts';

const kind = (category: ProtectedAreaCategory, colour: string): PlaceKind => ({
  label: texts[category],
  colour,
  fillOpacity: 0.12,
});

/**
 * Label and colour of French protected areas (AMP), by category, in the order of the legend. `pnm` is a marine nature park;
 * `natura2000hab` protects habitats and `natura2000ois` birds; `conservatoire` is coast that the state has bought.
 */
export const AREA_KINDS: Readonly<Record<ProtectedAreaCategory, PlaceKind>> = {
  pnm: kind('pnm', '#3b82f6'),
  natura2000hab: kind('natura2000hab', '#22c55e'),
  natura2000ois: kind('natura2000ois', '#84cc16'),
  reserve: kind('reserve', '#ef4444'),
  parcNational: kind('parcNational', '#8b5cf6'),
  biotope: kind('biotope', '#f59e0b'),
  conservatoire: kind('conservatoire', '#06b6d4'),
  other: kind('other', '#94a3b8'),
};

/** Which categories the chart shows. Chosen in the legend. */
export const useProtectedAreaCategories = createKindFilter(PROTECTED_AREA_CATEGORIES);
