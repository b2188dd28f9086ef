import { useOverlays } from '../../core/session/overlays';
import { useStraitInView } from '../gibraltar/useStraitInView';
import { useAtlasHour } from '../streams/useC2dCurrentsFilter';

/** Whether the chart shows water that moves otherwise an hour later. */
export function useHasStreams(): boolean {
  const isOn = useOverlays(
    (s) => s.showTidalCurrents || s.showOceanCurrentForecast || s.showSeaLevel || s.showTideGates,
  );
  const hasAtlas = useOverlays((s) => s.showC2D);
  const followsChart = useAtlasHour((s) => s.hour === null);
  return useStraitInView((s) => s.isInView) || isOn || (hasAtlas && followsChart);
}
