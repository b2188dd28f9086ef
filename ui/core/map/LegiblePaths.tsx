import { Path, SVG } from 'leaflet';
import { useContext, useEffect } from 'react';
import { useMap } from 'react-leaflet';
import { legibleLine } from './canvas/legibleLine';
import { LightChart, RedNight } from './useLightChart';

/** Lines fainter than this are meant to be invisible: they only widen the area that takes the pointer. */
const MIN_OPACITY = 0.05;

const { _updateStyle } = SVG.prototype as unknown as { _updateStyle(path: Path): void };

/** Patches Leaflet so that the lines it draws as SVG have enough contrast, like those on the chart's canvases. */
export function drawLegibly() {
  SVG.include({
    _updateStyle(this: SVG, path: Path) {
      _updateStyle.call(this, path);
      const { stroke, color = '', opacity = 1 } = path.options;
      if (!stroke || opacity < MIN_OPACITY) return;
      const legible = legibleLine(color, opacity);
      path.getElement()?.setAttribute('stroke', legible.colour);
      path.getElement()?.setAttribute('stroke-opacity', String(legible.opacity));
    },
  });
}

/** Updates the colours of Leaflet's lines when the night mode's red filter is switched, or the base map turns light or dark. */
export function LegiblePaths() {
  const map = useMap();
  const isNight = useContext(RedNight);
  const isLight = useContext(LightChart);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the colours depend on both
  useEffect(() => {
    map.eachLayer((layer) => layer instanceof Path && layer.setStyle({}));
  }, [map, isNight, isLight]);
  return null;
}
