import { create } from 'zustand';
import { showPlace } from '../../core/session/useFlyTo';

interface StraitInView {
  /** Whether the layer is on and the chart shows a part of the strait: then the panel is there, too. */
  isInView: boolean;
  /** True from switching the layer on to the next drag of the chart: meanwhile the whole strait is kept in sight. */
  isSought: boolean;
}

/** What the strait's layer tells its panel. */
export const useStraitInView = create<StraitInView>()(() => ({ isInView: false, isSought: false }));

/** Moves the chart to the strait. */
export function seekStrait() {
  useStraitInView.setState({ isSought: true });
  showPlace(36, -5.4, 10);
}
