import { create } from 'zustand';
import { createKindFilter } from '../../core/map/places/kindFilter';

export const useC2dCurrentsFilter = createKindFilter(['current']);

interface AtlasHour {
  /** From high water, -6 to 6, as the sailor chose it; null while the streams follow the time of the chart. */
  hour: number | null;
  /** What the time of the chart is at the port nearest to the middle of the chart; null when that isn't known. */
  ofChart: { port: string; hour: number } | null;
}

/** The hour that the atlas shows. */
export const useAtlasHour = create<AtlasHour>()(() => ({ hour: null, ofChart: null }));
