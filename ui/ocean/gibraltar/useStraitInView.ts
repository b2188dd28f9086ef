import { create } from 'zustand';

/** Whether the chart shows any of the strait: its panel comes and goes with it. */
export const useStraitInView = create<{ isInView: boolean }>()(() => ({ isInView: false }));
