import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';

/** Where on the chart a new place is being made; null while none is. */
export const useNewPoi = create<{ at: LatLng | null }>()(() => ({ at: null }));

export const beginPoi = (at: LatLng) => useNewPoi.setState({ at });
export const endPoi = () => useNewPoi.setState({ at: null });
