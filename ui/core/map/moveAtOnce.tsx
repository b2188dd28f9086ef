import { type Coords, GridLayer, type LatLng, Map as LeafletMap, type ZoomPanOptions } from 'leaflet';

/** Leaflet's private members for an animated zoom. */
interface ZoomInternals extends LeafletMap {
  _loaded?: boolean;
  _zoomAnimated: boolean;
  _animatingZoom?: boolean;
  _stop(): void;
  _limitZoom(zoom: number): number;
  _limitCenter(center: LatLng, zoom: number, bounds?: unknown): LatLng;
  _moveStart(zoomChanged: boolean, isSilent: boolean): void;
  _animateZoom(center: LatLng, zoom: number, isStart: boolean): void;
}

/** Maximum number of zoom levels that one press on a button or key changes. Larger changes are left to Leaflet. */
const MAX_ZOOM_LEVELS = 3;

const { setZoom } = LeafletMap.prototype;

/**
 * Patches Leaflet so that no press on a zoom button or key is lost. Leaflet itself ignores a press while the previous one is
 * still animated; here the animation continues to the new level, which `getZoom` returns at once.
 */
export function zoomAtOnce() {
  LeafletMap.include({
    setZoom(this: ZoomInternals, requestedZoom: number, options?: ZoomPanOptions) {
      const zoom = this._loaded ? this._limitZoom(requestedZoom) : requestedZoom;
      const levels = Math.abs(zoom - this.getZoom());
      const isStep = this._loaded && this._zoomAnimated && levels > 0 && levels <= MAX_ZOOM_LEVELS;
      if (!isStep || options?.animate === false) return setZoom.call(this, requestedZoom, options);
      this._stop(); // ends an animated pan or flight
      const center = this._limitCenter(this.getCenter(), zoom, this.options.maxBounds);
      if (!this._animatingZoom) this._moveStart(true, false);
      this._animateZoom(center, zoom, true);
      return this;
    },
  });
}

/** Leaflet's private members for an animated pan. */
interface PanInternals extends LeafletMap {
  _panAnim?: { _inProgress?: boolean; _duration: number; _step(): void };
}

interface KeyboardHandler {
  _map: PanInternals;
  _panKeys: Record<number, unknown>;
  _onKeyDown(event: KeyboardEvent): void;
}

/**
 * Patches Leaflet so that it doesn't ignore an arrow key while the chart is still panning. The repeated events of a key that is
 * held down may be ignored.
 */
export function panAtOnce() {
  const { prototype } = (LeafletMap as unknown as { Keyboard: { prototype: KeyboardHandler } }).Keyboard;
  const { _onKeyDown } = prototype;
  prototype._onKeyDown = function (event) {
    const animation = this._map._panAnim;
    if (animation?._inProgress && !event.repeat && event.keyCode in this._panKeys) {
      animation._duration = 0;
      animation._step(); // jumps to its end
    }
    _onKeyDown.call(this, event);
  };
}

/** Leaflet's private members for the tiles of a layer. */
interface TileInternals {
  _map: ZoomInternals | null;
  _tiles: Record<string, { el: HTMLElement; loaded?: number }>;
  _tileCoordsToKey(coords: Coords): string;
  _tileReady(coords: Coords, error: Error | null, tile: HTMLElement): void;
  _pruneTiles(): void;
  _update(center?: LatLng): void;
}

/**
 * Patches Leaflet so that tiles appear in one frame. It fades them in over a dozen, and without a graphics card that costs as much
 * as the zoom before it.
 */
export function showTilesAtOnce() {
  const { _tileReady } = GridLayer.prototype as unknown as TileInternals;
  GridLayer.include({
    _tileReady(this: TileInternals, coords: Coords, error: Error | null, element: HTMLElement) {
      const tile = this._tiles[this._tileCoordsToKey(coords)];
      if (tile?.el !== element) return; // it has left the chart, and another that still loads may have its place
      _tileReady.call(this, coords, error, element);
      tile.loaded = 1; // a time so long ago that the tile has been faded in
      element.style.opacity = '1'; // Leaflet itself shows it only in the next frame
    },
  });
}

/**
 * Patches Leaflet so that the chart has no empty edges during a zoom. Leaflet looks for the new level's tiles before it has changed the
 * zoom, which finds only those in the middle, or none after a zoom by several levels. And it can remove the old level's tiles too early.
 */
export function fillEdges() {
  const { _update, _pruneTiles } = GridLayer.prototype as unknown as TileInternals;
  GridLayer.include({
    _update(this: TileInternals, center?: LatLng) {
      if (this._map?._animatingZoom) queueMicrotask(() => _update.call(this, center));
      else _update.call(this, center);
    },
    _pruneTiles(this: TileInternals) {
      if (!this._map?._animatingZoom) _pruneTiles.call(this);
    },
  });
}
