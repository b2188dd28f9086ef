import { create } from 'zustand';
import { showPlace } from '../../core/session/useFlyTo';

interface StraitInView {
  /** Whether the chart shows some of the strait: the panel is shown with it. */
  isInView: boolean;
  /** The sailor has switched the layer on, and not dragged the chart since: all of the strait stays in sight. */
  isSought: boolean;
}

export const useStraitInView = create<StraitInView>()(() => ({ isInView: false, isSought: false }));

export function seekStrait() {
  useStraitInView.setState({ isSought: true });
  showPlace(36, -5.4, 10);
}
