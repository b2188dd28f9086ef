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

/** Draws the content of a canvas. Coordinates are in pixels from the frame's upper left corner. */
export interface Painter {
  /** Returns whether anything was painted. */
  paint(context: CanvasRenderingContext2D, frame: Frame): boolean;
  /** Hit test. Without it, the canvas ignores the pointer. */
  isHit?(x: number, y: number): boolean;
}

interface CanvasOptions extends InteractiveLayerOptions {
  className?: string;
}

/** The share of the view that is painted beyond each of its edges, so that a short pan needs no repainting. */
const MARGIN = 0.15;

/**
 * A Leaflet layer with a canvas that moves with the chart. It is repainted after a zoom, and when a pan shows a part that isn't
 * painted. It fires "painted" each time.
 */
export class ChartCanvas extends Layer {
  private readonly canvas = document.createElement('canvas');
  private readonly removed = new AbortController();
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
      moveend: () => (this.needsPainting() ? this.paint() : this.position()),
      move: () => {
        if (this.frame?.zoom === this._map.getZoom() && this.needsPainting()) this.paint();
      },
      zoom: () => this.scaleTo(this._map.getCenter(), this._map.getZoom()),
      zoomend: () => {
        this.isZooming = false;
      },
      zoomanim: (event: LeafletEvent) => {
        const { center, zoom } = event as ZoomAnimEvent;
        this.isZooming = true;
        this.scaleTo(center, zoom);
      },
    };
  }

  override onAdd(): this {
    this.getPane()?.append(this.canvas);
    this.addInteractiveTarget(this.canvas);
    // It is blank after the browser's graphics process has crashed.
    this.canvas.addEventListener('contextrestored', () => this.paint());
    const chart = this._map.getContainer();
    const options = { capture: true, signal: this.removed.signal };
    chart.addEventListener('mousemove', (event) => event.buttons === 0 && this.testHit(event), options);
    chart.addEventListener('pointerdown', (event) => this.testHit(event), options);
    return this;
  }

  override onRemove(): this {
    this.removed.abort();
    cancelAnimationFrame(this.request);
    this.removeInteractiveTarget(this.canvas);
    this.canvas.remove();
    return this;
  }

  /** Sets the painter and repaints in the next animation frame. */
  show(painter: Painter | null) {
    this.painter = painter;
    this.request ||= requestAnimationFrame(() => this.paint());
  }

  /** Converts a layer point, as Leaflet's events have it, to a point on the canvas. */
  pointAt({ x, y }: Point): { x: number; y: number } {
    const origin = this._map.getPixelOrigin();
    return { x: x + origin.x - (this.frame?.left ?? 0), y: y + origin.y - (this.frame?.top ?? 0) };
  }

  latLngAt(x: number, y: number) {
    return this._map.layerPointToLatLng(this.cornerFrom(this._map.getPixelOrigin()).add([x, y]));
  }

  /**
   * Makes the canvas interactive only while the pointer is over something painted. Everywhere else the pointer reaches the
   * layers below it.
   */
  private testHit(event: MouseEvent) {
    const { x, y } = this.pointAt(this._map.mouseEventToLayerPoint(event));
    const { classList } = this.canvas;
    const wasHit = classList.contains('leaflet-interactive');
    const isHit = classList.toggle('leaflet-interactive', this.painter?.isHit?.(x, y) ?? false);
    if (wasHit || !isHit || event.type !== 'mousemove') return;
    // This event is already on its way to another element, and there may be no further one: repeat it for the canvas.
    if (document.elementFromPoint(event.clientX, event.clientY) === this.canvas)
      this.canvas.dispatchEvent(new MouseEvent('mousemove', event));
  }

  private paint() {
    cancelAnimationFrame(this.request);
    this.request = 0;
    if (this.isZooming || !this._map) return; // it is painted at the end of the zoom
    const map = this._map;
    const margin = map.getSize().multiplyBy(MARGIN).round();
    const corner = map.containerPointToLayerPoint(margin.multiplyBy(-1)).round();
    const { x: width, y: height } = map.getSize().add(margin.multiplyBy(2));
    const { x: left, y: top } = corner.add(map.getPixelOrigin());
    const zoom = map.getZoom();
    this.frame = { zoom, worldPx: 256 * 2 ** zoom, left, top, width, height };
    this.position();
    this.resize(width, height);
    const context = this.canvas.getContext('2d');
    if (!context) return;
    context.setTransform(devicePixelRatio, 0, 0, devicePixelRatio, 0, 0);
    context.clearRect(0, 0, width, height);
    const isEmpty = !this.painter?.paint(context, this.frame);
    // An empty canvas would cost the browser as much as a full one, and at sea many layers are empty.
    this.canvas.style.display = isEmpty ? 'none' : '';
    this.fire('painted');
  }

  /** Sets the size only if it has changed, because that costs as much as painting. */
  private resize(width: number, height: number) {
    const widthInDots = Math.round(width * devicePixelRatio);
    const heightInDots = Math.round(height * devicePixelRatio);
    if (this.canvas.width !== widthInDots) this.canvas.width = widthInDots;
    if (this.canvas.height !== heightInDots) this.canvas.height = heightInDots;
    this.canvas.style.width = `${width}px`;
    this.canvas.style.height = `${height}px`;
  }

  /** Whether part of the view isn't painted, or was painted for another zoom. */
  private needsPainting(): boolean {
    if (this.frame?.zoom !== this._map.getZoom()) return true;
    const { x, y } = this.pointAt(this._map.containerPointToLayerPoint([0, 0]));
    const size = this._map.getSize();
    return x < 0 || y < 0 || x + size.x > this.frame.width || y + size.y > this.frame.height;
  }

  /** Places the canvas on the chart. Leaflet's pixel origin can change without a zoom, after a jump of the chart. */
  private position() {
    if (this.frame) DomUtil.setPosition(this.canvas, this.cornerFrom(this._map.getPixelOrigin()));
  }

  /** The layer point of the frame's upper left corner. */
  private cornerFrom(origin: Point, scale = 1): Point {
    return origin.multiplyBy(-1).add([(this.frame?.left ?? 0) * scale, (this.frame?.top ?? 0) * scale]);
  }

  /** Scales the canvas with the chart during a zoom. */
  private scaleTo(center: ZoomAnimEvent['center'], zoom: number) {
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
 * Adds a canvas to the chart for a layer, in the layer's place of the drawing order. Memoise `painter`: a new one repaints. With
 * `bubblingMouseEvents`, clicks on what is painted also reach the chart.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: repaints the lines, whose colours change with the night mode
  useEffect(() => canvas.current?.show(painter), [painter, night]);
  return canvas;
}
