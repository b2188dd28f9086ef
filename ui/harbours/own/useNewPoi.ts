import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';

import type { SeaSeekPoi } from '../pilot/seaSeekPoi';

/** Where on the chart a new place is being made; null while none is. */
export const useNewPoi = create<{
  at: LatLng | null;
  /** One whose notes are being changed. */
  noted: SeaSeekPoi | null;
}>()(() => ({ at: null, noted: null }));

export const beginPoi = (at: LatLng) => useNewPoi.setState({ at, noted: null });
export const changeNotes = (noted: SeaSeekPoi) => useNewPoi.setState({ at: null, noted });
export const endPoi = () => useNewPoi.setState({ at: null, noted: null });
