import { useOverlays } from '../../core/session/overlays';
import { hourShown, useShown } from '../../core/session/useShown';
import { useStraitInView } from '../gibraltar/useStraitInView';
import { useAtlasHour } from '../streams/useC2dCurrentsFilter';
import { useTideTime } from '../tides/useTideHeights';

/** What the chart shows of currents that are known by the hour only. */
function useHasHourlyStreams(): boolean {
  const isOn = useOverlays((s) => s.showOceanCurrentForecast || s.showSeaLevel);
  return useStraitInView((s) => s.isInView) || isOn;
}

/** Whether the chart shows water that moves otherwise an hour later. */
export function useHasStreams(): boolean {
  const isHourly = useHasHourlyStreams();
  const isOn = useOverlays((s) => s.showTidalCurrents || s.showTideGates);
  const hasAtlas = useOverlays((s) => s.showC2D);
  const followsChart = useAtlasHour((s) => s.hour === null);
  return isHourly || isOn || (hasAtlas && followsChart);
}

/** The moment that they are for. */
export function useStreamTime(): number {
  const hour = useShown(hourShown);
  const time = useTideTime();
  return useHasHourlyStreams() ? hour : time;
}
