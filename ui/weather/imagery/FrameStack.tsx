import type { GridLayer, LayerGroup } from 'leaflet';
import type { FrameTime } from './useImagery';

interface LoadedFrames {
  loaded: ReadonlySet<FrameTime>;
  /** Frames of which some tiles failed to load. */
  incomplete: ReadonlySet<FrameTime>;
}

type CreateLayer = (frame: FrameTime, isShown: () => boolean) => GridLayer;

/** After the chart has moved, only this many frames around the shown one are loaded until the animation is played. */
const FRAMES_AROUND = { before: 2, after: 5 };

/**
 * Preloads the frames of an animation. Each is a hidden tile layer on the chart, so that it can be shown at once. They load one
 * after the other, the newest first.
 */
export class FrameStack {
  private readonly group: LayerGroup;
  private readonly create: CreateLayer;
  private readonly onLoaded: (frames: LoadedFrames) => void;
  private readonly layers = new Map<FrameTime, GridLayer>();
  private readonly loaded = new Set<FrameTime>();
  private readonly incomplete = new Set<FrameTime>();
  private frames: readonly FrameTime[] = [];
  private shown: FrameTime | undefined;
  private opacity = 0;
  private isPlaying = false;
  private hasMoved = false;

  constructor(group: LayerGroup, create: CreateLayer, onLoaded: (frames: LoadedFrames) => void) {
    this.group = group;
    this.create = create;
    this.onLoaded = onLoaded;
  }

  /** Replaces the list of frames, oldest first. Loaded ones are kept. */
  setFrames(frames: readonly FrameTime[]) {
    this.frames = frames;
    for (const frame of this.layers.keys()) if (!frames.includes(frame)) this.drop(frame);
    this.loadNext();
  }

  show(frame: FrameTime | undefined, opacity: number) {
    // A frame that is still loading is requested again, now with the priority of the shown one.
    if (frame !== undefined && frame !== this.shown && this.layers.get(frame)?.isLoading()) this.drop(frame);
    this.shown = frame;
    this.opacity = opacity;
    if (frame !== undefined && !this.layers.has(frame)) this.add(frame);
    for (const [each, layer] of this.layers) this.updateVisibility(each, layer);
    this.loadNext();
  }

  play(isPlaying: boolean) {
    this.isPlaying = isPlaying;
    this.loadNext();
  }

  /** Reloads incomplete frames and the `changing` ones, whose images change although their time stays the same. */
  refresh(changing: readonly FrameTime[]) {
    for (const frame of new Set([...this.incomplete, ...changing])) this.drop(frame);
    this.show(this.shown, this.opacity);
  }

  private drop(frame: FrameTime) {
    const layer = this.layers.get(frame);
    this.layers.delete(frame);
    this.loaded.delete(frame);
    this.incomplete.delete(frame);
    if (layer) this.group.removeLayer(layer);
    this.report();
  }

  /** Hidden frames have `display: none`, so that the browser doesn't draw them. */
  private updateVisibility(frame: FrameTime, layer: GridLayer) {
    const container = layer.getContainer();
    if (container) container.style.display = frame === this.shown ? '' : 'none';
    if (frame === this.shown) layer.setOpacity(this.opacity);
  }

  private add(frame: FrameTime) {
    const layer = this.create(frame, () => frame === this.shown);
    this.layers.set(frame, layer);
    const on = (event: string, handler: () => void) =>
      layer.on(event, () => this.layers.get(frame) === layer && handler());
    let isNew = true;
    on('loading', () => {
      this.loaded.delete(frame);
      this.incomplete.delete(frame);
      this.report();
      if (isNew) return; // it loads because it was added, not because the chart has moved
      this.hasMoved = true;
      if (frame !== this.shown) queueMicrotask(() => this.postpone(frame, layer));
    });
    on('tileerror', () => this.incomplete.add(frame));
    on('load', () => {
      this.loaded.add(frame);
      this.report();
      this.loadNext();
    });
    this.group.addLayer(layer);
    isNew = false;
    this.updateVisibility(frame, layer);
  }

  /** After the chart has moved the shown frame loads first, so the others are dropped and queued again. */
  private postpone(frame: FrameTime, layer: GridLayer) {
    if (this.layers.get(frame) !== layer) return;
    this.drop(frame);
    this.loadNext();
  }

  /** Whether to load a frame now. A boat's link is slow and expensive, so a moved chart doesn't load the whole animation. */
  private isWanted(frame: FrameTime): boolean {
    if (this.isPlaying || !this.hasMoved || this.shown === undefined) return true;
    const ahead = this.frames.indexOf(frame) - this.frames.indexOf(this.shown);
    return ahead >= -FRAMES_AROUND.before && ahead <= FRAMES_AROUND.after;
  }

  private loadNext() {
    if ([...this.layers.values()].some((layer) => layer.isLoading())) return;
    const next = this.frames.findLast((frame) => !this.layers.has(frame) && this.isWanted(frame));
    if (next === undefined) return;
    this.add(next);
    if (!this.layers.get(next)?.isLoading()) this.loadNext(); // none of its tiles is visible
  }

  private report() {
    this.onLoaded({ loaded: new Set(this.loaded), incomplete: new Set(this.incomplete) });
  }
}
