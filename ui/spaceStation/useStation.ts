import { create } from 'zustand';

/** `centresNextPosition` is set when the layer is switched on: the chart then moves once to the next position received. */
export const useStation = create<{ centresNextPosition: boolean }>()(() => ({ centresNextPosition: false }));
