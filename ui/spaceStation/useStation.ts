import { create } from 'zustand';

/** Whether the chart flies to the station when its next position comes: after a press on its switch, once. */
export const useStation = create<{ isSought: boolean }>()(() => ({ isSought: false }));
