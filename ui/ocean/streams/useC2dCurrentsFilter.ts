import { create } from 'zustand';
import { createKindFilter } from '../../core/map/places/kindFilter';

export const useC2dCurrentsFilter = createKindFilter(['current']);

/** The hour that the atlas shows, from high water: -6 to 6. */
export const useAtlasHour = create<{ hour: number }>()(() => ({ hour: 0 }));
