import { create } from 'zustand';
import { showSea } from '../../core/session/useFlyTo';

interface StraitInView {
  /** Whether the layer is on and the chart shows a part of the strait. The panel is shown only then. */
  isInView: boolean;
  /**
   * Whether the chart is kept on the whole strait: from the moment when the layer is switched on until the sailor drags
   * the chart.
   */
  isKeptInView: boolean;
}

/** State that the strait's layer shares with its panel. */
export const useStraitInView = create<StraitInView>()(() => ({ isInView: false, isKeptInView: false }));

/** Moves the chart to the strait and keeps it there until the sailor drags it. */
export function keepStraitInView() {
  useStraitInView.setState({ isKeptInView: true });
  showSea(36, -5.4, 0.3);
}
