import { useOverlays } from '../../core/session/overlays';
import { useStraitInView } from '../gibraltar/useStraitInView';
import { useAtlasHour } from '../streams/useC2dCurrentsFilter';

/** Whether the chart shows tides or currents, which change with the time shown. */
export function useHasStreams(): boolean {
  const isInStrait = useStraitInView((s) => s.isInView);
  const isOn = useOverlays(
    (s) =>
      s.showOceanCurrentForecast ||
      s.showShomCurrents ||
      s.showCmemsCurrents ||
      s.showSeaLevel ||
      s.showTidalCurrents ||
      s.showTideGates,
  );
  const hasAtlas = useOverlays((s) => s.showC2D); // the tidal-stream atlas
  const followsChart = useAtlasHour((s) => s.hour === null); // and not a fixed hour from high water
  return isInStrait || isOn || (hasAtlas && followsChart);
}
