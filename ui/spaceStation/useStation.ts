import { create } from 'zustand';

/** `isSought` is set when the layer is switched on: the chart then moves to the station's next position, once. */
export const useStation = create<{ isSought: boolean }>()(() => ({ isSought: false }));
