import './canvas.css';
import {
  DomUtil,
  type InteractiveLayerOptions,
  Layer,
  type LayerGroup,
  type LeafletEvent,
  type Point,
  Util,
  type ZoomAnimEvent,
} from 'leaflet';
import { useCallback, useContext, useEffect, useRef } from 'react';
import { useLayerGroup } from '../useLayerGroup';
import { RedNight } from '../useLightChart';
import type { Frame } from './mercator';

/** What stands on a canvas. Both functions count in pixels from the frame's upper left corner. */
export interface Painter {
  /** Returns whether anything was painted. */
  paint(context: CanvasRenderingContext2D, frame: Frame): boolean;
  /** Hit test. Without it, nothing there takes the pointer. */
  isHit?(x: number, y: number): boolean;
}

interface CanvasOptions extends InteractiveLayerOptions {
  className?: string;
}

/** How much is painted beyond each edge of the view, as a part of it: a short pan needs no painting. */
const MARGIN = 0.15;

/**
 * A canvas that moves with the chart. It is painted anew when the chart has come to rest, or a pan has used it up, and
 * fires "painted" each time.
 */
export class ChartCanvas extends Layer {
  private readonly canvas = document.createElement('canvas');
  private readonly gone = new AbortController();
  private painter: Painter | null = null;
  private frame: Frame | null = null;
  private isZooming = false;
  private request = 0;

  constructor({ className = '', ...options }: CanvasOptions) {
    super();
    Util.setOptions(this, options); // the base class ignores them
    this.canvas.className = `chart-canvas leaflet-zoom-animated ${className}`;
  }

  override getEvents() {
    return {
      resize: () => this.paint(),
      moveend: () => (this.isUsedUp() ? this.paint() : this.stand()),
      move: () => this.frame?.zoom === this._map.getZoom() && this.isUsedUp() && this.paint(),
      zoom: () => this.follow(this._map.getCenter(), this._map.getZoom()),
      zoomend: () => {
        this.isZooming = false;
      },
      zoomanim: (event: LeafletEvent) => {
        const { center, zoom } = event as ZoomAnimEvent;
        this.isZooming = true;
        this.follow(center, zoom);
      },
    };
  }

  override onAdd(): this {
    this.getPane()?.append(this.canvas);
    this.addInteractiveTarget(this.canvas);
    const chart = this._map.getContainer();
    const listen = { capture: true, signal: this.gone.signal };
    chart.addEventListener('mousemove', (event) => event.buttons === 0 && this.aim(event), listen);
    chart.addEventListener('pointerdown', (event) => this.aim(event), listen);
    return this;
  }

  override onRemove(): this {
    this.gone.abort();
    cancelAnimationFrame(this.request);
    this.removeInteractiveTarget(this.canvas);
    this.canvas.remove();
    return this;
  }

  /** Paints something else from now on; several changes in one frame cost one painting. */
  show(painter: Painter | null) {
    this.painter = painter;
    this.request ||= requestAnimationFrame(() => this.paint());
  }

  /** The place on the canvas of a point that an event of the chart gives. */
  pointAt({ x, y }: Point): { x: number; y: number } {
    const origin = this._map.getPixelOrigin();
    return { x: x + origin.x - (this.frame?.left ?? 0), y: y + origin.y - (this.frame?.top ?? 0) };
  }

  latLngAt(x: number, y: number) {
    return this._map.layerPointToLatLng(this.cornerFrom(this._map.getPixelOrigin()).add([x, y]));
  }

  /**
   * The canvas takes the pointer only where something stands on it. So what lies on top in the window gets it, and
   * the chart below the rest.
   */
  private aim(event: MouseEvent) {
    const { x, y } = this.pointAt(this._map.mouseEventToLayerPoint(event));
    const { classList } = this.canvas;
    const wasHit = classList.contains('leaflet-interactive');
    const isHit = classList.toggle('leaflet-interactive', this.painter?.isHit?.(x, y) ?? false);
    if (wasHit || !isHit || event.type !== 'mousemove') return;
    // This move has gone elsewhere, and a pointer that rests now makes no other.
    if (document.elementFromPoint(event.clientX, event.clientY) === this.canvas)
      this.canvas.dispatchEvent(new MouseEvent('mousemove', event));
  }

  private paint() {
    cancelAnimationFrame(this.request);
    this.request = 0;
    if (this.isZooming || !this._map) return; // it is painted when the zoom has come to its end
    const map = this._map;
    const margin = map.getSize().multiplyBy(MARGIN).round();
    const corner = map.containerPointToLayerPoint(margin.multiplyBy(-1)).round();
    const { x: width, y: height } = map.getSize().add(margin.multiplyBy(2));
    const { x: left, y: top } = corner.add(map.getPixelOrigin());
    const zoom = map.getZoom();
    this.frame = { zoom, worldPx: 256 * 2 ** zoom, left, top, width, height };
    this.stand();
    this.resize(width, height);
    const context = this.canvas.getContext('2d');
    if (!context) return;
    context.setTransform(devicePixelRatio, 0, 0, devicePixelRatio, 0, 0);
    context.clearRect(0, 0, width, height);
    const isEmpty = !this.painter?.paint(context, this.frame);
    // Many layers have nothing to show out at sea, and the browser would take an empty picture as seriously as a full one.
    this.canvas.style.display = isEmpty ? 'none' : '';
    this.fire('painted');
  }

  /** To set a canvas' size costs as much as to paint it. */
  private resize(width: number, height: number) {
    const [across, down] = [Math.round(width * devicePixelRatio), Math.round(height * devicePixelRatio)];
    if (this.canvas.width !== across) this.canvas.width = across;
    if (this.canvas.height !== down) this.canvas.height = down;
    this.canvas.style.width = `${width}px`;
    this.canvas.style.height = `${height}px`;
  }

  /** Whether the chart shows something that isn't painted, or not in its size. */
  private isUsedUp(): boolean {
    if (this.frame?.zoom !== this._map.getZoom()) return true;
    const { x, y } = this.pointAt(this._map.containerPointToLayerPoint([0, 0]));
    const size = this._map.getSize();
    return x < 0 || y < 0 || x + size.x > this.frame.width || y + size.y > this.frame.height;
  }

  /** The chart counts its pixels from another point after a jump. */
  private stand() {
    if (this.frame) DomUtil.setPosition(this.canvas, this.cornerFrom(this._map.getPixelOrigin()));
  }

  private cornerFrom(origin: Point, scale = 1): Point {
    return origin.multiplyBy(-1).add([(this.frame?.left ?? 0) * scale, (this.frame?.top ?? 0) * scale]);
  }

  /** Enlarges what is painted along with the chart. */
  private follow(center: ZoomAnimEvent['center'], zoom: number) {
    if (!this.frame) return;
    const map = this._map;
    const scale = map.getZoomScale(zoom, this.frame.zoom);
    const origin = map
      .project(center, zoom)
      .subtract(map.getSize().divideBy(2))
      .add(map.layerPointToContainerPoint([0, 0]))
      .round();
    DomUtil.setTransform(this.canvas, this.cornerFrom(origin, scale), scale);
  }
}

/**
 * Gives a layer a canvas of its own in its place of the drawing order, and paints on it what `painter` says. Clicks on
 * what stands there end there, unless they bubble to the chart.
 */
export function useChartCanvas(
  painter: Painter | null,
  pane: 'overlayPane' | 'markerPane',
  { className = '', bubblingMouseEvents = false }: CanvasOptions = {},
) {
  const canvas = useRef<ChartCanvas>(null);
  const draw = useCallback(
    (group: LayerGroup) => {
      canvas.current = new ChartCanvas({ pane, className, bubblingMouseEvents });
      group.addLayer(canvas.current);
    },
    [pane, className, bubblingMouseEvents],
  );
  useLayerGroup(draw);
  const night = useContext(RedNight);
  // biome-ignore lint/correctness/useExhaustiveDependencies: lines have other colours at night
  useEffect(() => canvas.current?.show(painter), [painter, night]);
  return canvas;
}
