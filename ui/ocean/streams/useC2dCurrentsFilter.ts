import { create } from 'zustand';
import { createKindFilter } from '../../core/map/places/kindFilter';

/** Filter in the legend of the tidal-stream atlas ("C2D"). Its only symbols are arrows. */
export const useC2dCurrentsFilter = createKindFilter(['current']);

interface AtlasHour {
  /** Hours from high water, -6 to 6, as chosen in the legend; null while the atlas follows the time shown. */
  hour: number | null;
  /**
   * The time shown, as hours from high water at the reference port of the atlas's point nearest to the chart's centre; null when
   * unknown.
   */
  ofChart: { port: string; hour: number } | null;
}

/** The hour that the atlas shows. */
export const useAtlasHour = create<AtlasHour>()(() => ({ hour: null, ofChart: null }));
