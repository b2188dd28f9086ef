import { type LatLng, Map as LeafletMap, type ZoomPanOptions } from 'leaflet';

/** The parts of a Leaflet map that its own handlers draw a change of zoom with. */
interface Zooming extends LeafletMap {
  _loaded?: boolean;
  _zoomAnimated: boolean;
  _animatingZoom?: boolean;
  _stop(): void;
  _limitZoom(zoom: number): number;
  _limitCenter(center: LatLng, zoom: number, bounds?: unknown): LatLng;
  _moveStart(zoomChanged: boolean, isSilent: boolean): void;
  _animateZoom(center: LatLng, zoom: number, isStart: boolean): void;
}

/** What a press of a button or a key changes at most. */
const MOST_LEVELS = 3;

const { setZoom } = LeafletMap.prototype;

/**
 * Leaflet drops a press on a zoom button or key while the last change is still being drawn. Here the change goes on to the
 * new level, and `getZoom` knows it at once.
 */
export function zoomAtOnce() {
  LeafletMap.include({
    setZoom(this: Zooming, asked: number, options?: ZoomPanOptions) {
      const zoom = this._loaded ? this._limitZoom(asked) : asked;
      const levels = Math.abs(zoom - this.getZoom());
      const isStep = this._loaded && this._zoomAnimated && levels > 0 && levels <= MOST_LEVELS;
      if (!isStep || options?.animate === false) return setZoom.call(this, asked, options);
      this._stop(); // a flight or a glide
      const center = this._limitCenter(this.getCenter(), zoom, this.options.maxBounds);
      if (!this._animatingZoom) this._moveStart(true, false);
      this._animateZoom(center, zoom, true);
      return this;
    },
  });
}

interface Panning extends LeafletMap {
  _panAnim?: { _inProgress?: boolean; _duration: number; _step(): void };
}

interface KeyboardHandler {
  _map: Panning;
  _panKeys: Record<number, unknown>;
  _onKeyDown(event: KeyboardEvent): void;
}

/** An arrow key, too, is dropped while the chart still glides. A key that is held down may wait. */
export function panAtOnce() {
  const { prototype } = (LeafletMap as unknown as { Keyboard: { prototype: KeyboardHandler } }).Keyboard;
  const { _onKeyDown } = prototype;
  prototype._onKeyDown = function (event) {
    const glide = this._map._panAnim;
    if (glide?._inProgress && !event.repeat && event.keyCode in this._panKeys) {
      glide._duration = 0;
      glide._step(); // to its end
    }
    _onKeyDown.call(this, event);
  };
}
