import type { GridLayer, LayerGroup } from 'leaflet';
import type { FrameTime } from './useImagery';

interface Told {
  loaded: ReadonlySet<FrameTime>;
  /** Those with tiles that didn't come. */
  incomplete: ReadonlySet<FrameTime>;
}

type CreateLayer = (frame: FrameTime, isShown: () => boolean) => GridLayer;

/** After a move of the chart these are loaded around the one in sight; the others when they are to be played. */
const NEAR = { before: 2, after: 5 };

/**
 * The pictures of an animation, each a layer of its own that stays on the chart, so that any of them shows at once. They
 * load one after the other, the newest first.
 */
export class FrameStack {
  private readonly group: LayerGroup;
  private readonly create: CreateLayer;
  private readonly tell: (told: Told) => void;
  private readonly layers = new Map<FrameTime, GridLayer>();
  private readonly loaded = new Set<FrameTime>();
  private readonly incomplete = new Set<FrameTime>();
  private frames: readonly FrameTime[] = [];
  private shown: FrameTime | undefined;
  private opacity = 0;
  private isPlaying = false;
  private hasMoved = false;

  constructor(group: LayerGroup, create: CreateLayer, tell: (told: Told) => void) {
    this.group = group;
    this.create = create;
    this.tell = tell;
  }

  /** Oldest first. What is loaded already stays. */
  have(frames: readonly FrameTime[]) {
    this.frames = frames;
    for (const frame of this.layers.keys()) if (!frames.includes(frame)) this.drop(frame);
    this.loadNext();
  }

  show(frame: FrameTime | undefined, opacity: number) {
    // A picture ahead is in no hurry; one in sight is.
    if (frame !== undefined && frame !== this.shown && this.layers.get(frame)?.isLoading()) this.drop(frame);
    this.shown = frame;
    this.opacity = opacity;
    if (frame !== undefined && !this.layers.has(frame)) this.add(frame);
    for (const [each, layer] of this.layers) this.dress(each, layer);
    this.loadNext();
  }

  play(isPlaying: boolean) {
    this.isPlaying = isPlaying;
    this.loadNext();
  }

  /** What lacks parts, and what changes while its time stays, is loaded again. */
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

  /** A hidden picture costs the browser nothing but its bytes. */
  private dress(frame: FrameTime, layer: GridLayer) {
    const container = layer.getContainer();
    if (container) container.style.display = frame === this.shown ? '' : 'none';
    if (frame === this.shown) layer.setOpacity(this.opacity);
  }

  private add(frame: FrameTime) {
    const layer = this.create(frame, () => frame === this.shown);
    this.layers.set(frame, layer);
    const on = (event: string, follow: () => void) =>
      layer.on(event, () => this.layers.get(frame) === layer && follow());
    let isNew = true;
    on('loading', () => {
      this.loaded.delete(frame);
      this.incomplete.delete(frame);
      this.report();
      if (isNew) return;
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
    this.dress(frame, layer);
  }

  /** After a move the picture in sight comes first; the others stand in line again. */
  private postpone(frame: FrameTime, layer: GridLayer) {
    if (this.layers.get(frame) !== layer) return;
    this.drop(frame);
    this.loadNext();
  }

  /** A boat's link is slow and dear: not everybody who moves the chart wants to see all pictures of it. */
  private isWanted(frame: FrameTime): boolean {
    if (this.isPlaying || !this.hasMoved || this.shown === undefined) return true;
    const ahead = this.frames.indexOf(frame) - this.frames.indexOf(this.shown);
    return ahead >= -NEAR.before && ahead <= NEAR.after;
  }

  private loadNext() {
    if ([...this.layers.values()].some((layer) => layer.isLoading())) return;
    const next = this.frames.findLast((frame) => !this.layers.has(frame) && this.isWanted(frame));
    if (next === undefined) return;
    this.add(next);
    if (!this.layers.get(next)?.isLoading()) this.loadNext(); // the chart shows no part of it
  }

  private report() {
    this.tell({ loaded: new Set(this.loaded), incomplete: new Set(this.incomplete) });
  }
}
