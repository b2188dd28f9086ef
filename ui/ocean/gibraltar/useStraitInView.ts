import { create } from 'zustand';

interface StraitInView {
  /** Whether the chart shows any of the strait: its panel comes and goes with it. */
  isInView: boolean;
  /** The layer was just switched on: the strait comes out from under its panel. */
  isAskedFor: boolean;
}

export const useStraitInView = create<StraitInView>()(() => ({ isInView: false, isAskedFor: false }));
