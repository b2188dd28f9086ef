import { create } from 'zustand';
import { DAY_MS } from '../../../common/utcTime';
import { utcMidnight } from '../../core/session/useShown';
import { layersOf, type SatLayer } from './imageryLayers';

/** Time at which an image was taken, in epoch milliseconds; null for the newest one of a service without times. */
export type FrameTime = number | null;

interface Imagery {
  layer: SatLayer;
  opacity: number;
  isPlaying: boolean;
  /** Oldest first. The layer sets `frames`, `loaded` and `state`. */
  frames: readonly FrameTime[];
  loaded: ReadonlySet<FrameTime>;
  /** The frame to show; undefined to follow the newest. */
  chosen: FrameTime | undefined;
  /** Number of refreshes: when it increases, the layer loads its images again. */
  refreshes: number;
  state: 'loading' | 'ready' | 'incomplete' | 'nothing' | 'night' | 'failed';
}

/** Store shared by the layer and its panel. */
export const useImagery = create<Imagery>()(() => ({
  layer: layersOf('rainviewer')[0] as SatLayer,
  opacity: 0.6,
  isPlaying: false,
  frames: [],
  loaded: new Set<FrameTime>(),
  chosen: undefined,
  refreshes: 0,
  state: 'loading',
}));

/** The frame on the chart; undefined if there is none. */
export const shownFrame = ({ frames, chosen }: Pick<Imagery, 'frames' | 'chosen'>) =>
  chosen !== undefined && frames.includes(chosen) ? chosen : frames.at(-1);

/** The frame shown first. Of daily images that is yesterday's, since today's is incomplete until the evening. */
const firstShown = ({ provider }: SatLayer) =>
  provider === 'nasa' ? utcMidnight(Date.now()) - DAY_MS : undefined;

export const chooseLayer = (layer: SatLayer) =>
  useImagery.setState({ layer, chosen: firstShown(layer), isPlaying: false });

/** Shows the frame at an index. If that is the last, the chart also shows newer ones when they arrive. */
export function chooseFrame(index: number) {
  const { frames } = useImagery.getState();
  useImagery.setState({
    chosen: index >= frames.length - 1 ? undefined : frames[Math.max(0, index)],
    isPlaying: false,
  });
}

/** Shows the next loaded frame; after the newest the oldest. */
export function showNextFrame() {
  const { frames, loaded, ...now } = useImagery.getState();
  const visibleFrame = shownFrame({ frames, ...now });
  const playable = frames.filter((frame) => loaded.has(frame) || frame === visibleFrame);
  const next = playable[(playable.indexOf(visibleFrame as FrameTime) + 1) % playable.length];
  useImagery.setState({ chosen: next === frames.at(-1) ? undefined : next });
}

/** Makes the layer load its images again. */
export const refreshImagery = () => useImagery.setState((s) => ({ refreshes: s.refreshes + 1 }));
