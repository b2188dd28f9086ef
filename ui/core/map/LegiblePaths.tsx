import { Path, SVG } from 'leaflet';
import { useContext, useEffect } from 'react';
import { useMap } from 'react-leaflet';
import { legibleLine } from './canvas/legibleLine';
import { LightChart, RedNight } from './useLightChart';

/** What is so thin only takes the pointer. */
const DRAWN_FROM = 0.05;

const { _updateStyle } = SVG.prototype as unknown as { _updateStyle(path: Path): void };

/** Lines, outlines and circles that Leaflet draws itself are seen as well as those on the chart's canvases. */
export function drawLegibly() {
  SVG.include({
    _updateStyle(this: SVG, path: Path) {
      _updateStyle.call(this, path);
      const { stroke, color = '', opacity = 1 } = path.options;
      if (!stroke || opacity < DRAWN_FROM) return;
      const seenAs = legibleLine(color, opacity);
      path.getElement()?.setAttribute('stroke', seenAs.colour);
      path.getElement()?.setAttribute('stroke-opacity', String(seenAs.opacity));
    },
  });
}

/** Draws them again when the night begins or the chart has another ground. */
export function LegiblePaths() {
  const map = useMap();
  const isNight = useContext(RedNight);
  const isLight = useContext(LightChart);
  // biome-ignore lint/correctness/useExhaustiveDependencies: both stand for other colours
  useEffect(() => {
    map.eachLayer((layer) => layer instanceof Path && layer.setStyle({}));
  }, [map, isNight, isLight]);
  return null;
}
