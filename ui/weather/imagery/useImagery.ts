import { create } from 'zustand';
import { DAY_MS } from '../../../common/utcTime';
import { utcMidnight } from '../../core/session/useShown';
import { layersOf, type SatLayer } from './imageryLayers';

/** When a picture was taken, in epoch milliseconds; null for the newest one where the service doesn't say. */
export type FrameTime = number | null;

interface Imagery {
  layer: SatLayer;
  opacity: number;
  isPlaying: boolean;
  /** Oldest first. The layer on the chart tells which there are, and which of them can be seen at once. */
  frames: readonly FrameTime[];
  loaded: ReadonlySet<FrameTime>;
  /** The picture that the sailor looks at; undefined for the newest, whichever that is. */
  chosen: FrameTime | undefined;
  /** Reload counter of the pictures. */
  refreshes: number;
  state: 'loading' | 'ready' | 'incomplete' | 'nothing' | 'night' | 'failed';
}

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

/** The picture on the chart; undefined where there is none. */
export const shownFrame = ({ frames, chosen }: Pick<Imagery, 'frames' | 'chosen'>) =>
  chosen !== undefined && frames.includes(chosen) ? chosen : frames.at(-1);

/** Of the daily pictures yesterday's is whole; today's fills in until the evening. */
const firstShown = ({ provider }: SatLayer) =>
  provider === 'nasa' ? utcMidnight(Date.now()) - DAY_MS : undefined;

export const chooseLayer = (layer: SatLayer) =>
  useImagery.setState({ layer, chosen: firstShown(layer), isPlaying: false });

/** Steps to a neighbour, or to any place in the list; the last one stays the newest. */
export function chooseFrame(index: number) {
  const { frames } = useImagery.getState();
  useImagery.setState({
    chosen: index >= frames.length - 1 ? undefined : frames[Math.max(0, index)],
    isPlaying: false,
  });
}

/** The next picture that can be seen at once; after the newest the oldest. */
export function playOn() {
  const { frames, loaded, ...now } = useImagery.getState();
  const shown = shownFrame({ frames, ...now });
  const playable = frames.filter((frame) => loaded.has(frame) || frame === shown);
  const next = playable[(playable.indexOf(shown as FrameTime) + 1) % playable.length];
  useImagery.setState({ chosen: next === frames.at(-1) ? undefined : next });
}

export const refreshImagery = () => useImagery.setState((s) => ({ refreshes: s.refreshes + 1 }));
