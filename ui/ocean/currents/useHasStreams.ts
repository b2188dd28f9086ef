import { useOverlays } from '../../core/session/overlays';
import { useStraitInView } from '../gibraltar/useStraitInView';

/** Whether the chart shows water that moves otherwise an hour later. */
export function useHasStreams(): boolean {
  const isOn = useOverlays((s) => s.showTidalCurrents || s.showOceanCurrentForecast || s.showSeaLevel);
  return useStraitInView((s) => s.isInView) || isOn;
}
