import { create } from 'zustand';

/** `isSought` is set when the layer is switched on: the chart then moves once to the next position received. */
export const useStation = create<{ isSought: boolean }>()(() => ({ isSought: false }));
