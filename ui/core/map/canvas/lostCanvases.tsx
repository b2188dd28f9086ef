import { GridLayer } from 'leaflet';
import { useEffect } from 'react';
import { useMap } from 'react-leaflet';

/** Never shown: tells when canvases have lost their content. */
const sentinel = document.createElement('canvas');

/**
 * Calls `redraw` after the browser's graphics process has crashed, or the graphics card was reset: the canvases are blank. Returns the
 * unsubscribe function.
 */
export function onCanvasesLost(redraw: () => void): () => void {
  sentinel.getContext('2d')?.fillRect(0, 0, 1, 1); // only a canvas in use gets the event
  sentinel.addEventListener('contextrestored', redraw);
  return () => sentinel.removeEventListener('contextrestored', redraw);
}

/**
 * Redraws the map's tiles that are blank canvases, of all layers. Tiles that are images aren't lost, and without a network they might not
 * load again.
 */
export function RedrawLostTiles() {
  const map = useMap();
  useEffect(
    () =>
      onCanvasesLost(() =>
        map.eachLayer((layer) => {
          if (layer instanceof GridLayer && layer.getContainer()?.querySelector('canvas')) layer.redraw();
        }),
      ),
    [map],
  );
  return null;
}
