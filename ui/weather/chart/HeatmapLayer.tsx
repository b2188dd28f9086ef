/*
 * Paints points as a coloured image laid over the visible chart. A change of the field or a
 * finished move of the chart asks the painter for a new image. The painter hands back raw pixels,
 * from which land is cleared if the land data are loaded, and the result is cross-faded with the
 * image before. The component renders nothing itself; refs connect its props with the long-lived
 * heatmap that is opened on the layer group.
 */
import { type LatLngBounds, type LayerGroup, type Map as LeafletMap, SVGOverlay } from 'leaflet';
import { memo, useCallback, useEffect, useMemo, useRef } from 'react';
import { isLandReady, landTestFor } from '../../../common/land/landTest';
import { type Box, shiftsIntoView } from '../../../common/sphere';
import { onCanvasesLost } from '../../core/map/canvas/lostCanvases';
import { boxOfBounds } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { clearLand, type HeatmapPoint, type HeatmapRequest, type HeatmapType } from './heatmap';
import { startHeatmapPainter } from './heatmapClient';

/** Screen pixels for each pixel of the image, which is scaled up smoothly. */
const PIXEL_SIZE = 4;
const REST_MS = 200;
const FADE_MS = 400;

type Field = Pick<HeatmapRequest, 'type' | 'dataPoints' | 'reachDeg' | 'opacity'>;

interface HeatmapLayerProps {
  type: HeatmapType;
  points: readonly HeatmapPoint[];
  reachDeg: number;
  opacity: number;
}

/** Paints the values of points as colours over the visible chart, transparent where no point is near. */
export const HeatmapLayer = memo(({ type, points, reachDeg, opacity }: HeatmapLayerProps) => {
  const field = useMemo(
    () => ({ type, dataPoints: points, reachDeg, opacity }),
    [type, points, reachDeg, opacity],
  );
  // The listeners below are registered once, so they read the current field from here. A field
  // captured in their closure would stay the first one.
  const newest = useRef(field);
  const paint = useRef<(field: Field) => void>(null);
  // Has no dependencies, so the callback keeps its identity and a change of the field repaints
  // without opening the heatmap anew.
  const open = useCallback((group: LayerGroup, map: LeafletMap) => {
    const heatmap = openHeatmap(group, map);
    paint.current = heatmap.paint;
    let restTimer: ReturnType<typeof setTimeout> | undefined;
    const onMoved = () => {
      // Each further move restarts the wait, so several moves in quick succession lead to one
      // painting.
      clearTimeout(restTimer);
      restTimer = setTimeout(() => heatmap.paint(newest.current), REST_MS);
    };
    map.on('moveend', onMoved);
    const unsubscribe = onCanvasesLost(() => heatmap.paint(newest.current));
    return () => {
      unsubscribe();
      clearTimeout(restTimer);
      map.off('moveend', onMoved);
      heatmap.close();
    };
  }, []);
  useLayerGroup(open);
  useEffect(() => {
    newest.current = field;
    paint.current?.(field);
  }, [field]);
  return null;
});

function openHeatmap(group: LayerGroup, map: LeafletMap) {
  const painter = startHeatmapPainter();
  let currentImage: SVGOverlay | null = null;
  let fadingOut: SVGOverlay | null = null;

  /** Cross-fades to the next image. A fade in progress is cut short, so there are never more than two images. */
  const replaceBy = (next: SVGOverlay | null) => {
    if (fadingOut) group.removeLayer(fadingOut);
    // Without a next image there is nothing to fade into, so the current one is removed at once.
    fadingOut = next ? currentImage : null;
    if (!next && currentImage) group.removeLayer(currentImage);
    currentImage = next?.addTo(group) ?? null;
    // Kept in a constant of its own, because fadingOut may already point to a later image when the
    // animation finishes.
    const removed = fadingOut;
    if (!removed) return;
    const fade = { duration: FADE_MS, fill: 'forwards' } as const;
    next?.getElement()?.animate({ opacity: [0, 1] }, fade);
    removed
      .getElement()
      ?.animate({ opacity: [1, 0] }, fade)
      .addEventListener('finish', () => group.removeLayer(removed));
  };

  return {
    paint({ dataPoints, ...field }: Field) {
      const bounds = map.getBounds();
      const view = boxOfBounds(bounds);
      const visiblePoints = copiesWithin(view, dataPoints, field.reachDeg);
      if (visiblePoints.length === 0) {
        painter.forget();
        replaceBy(null);
        return;
      }
      const { x, y } = map.getSize();
      // A chart 1001 pixels wide gives an image 251 wide. Rounding up keeps a partly covered last
      // column.
      const w = Math.ceil(x / PIXEL_SIZE);
      const h = Math.ceil(y / PIXEL_SIZE);
      // The bounds were read before the request. The image is therefore placed where it was
      // computed for, even if the chart has moved by the time the pixels arrive.
      painter.paint({ ...field, dataPoints: visiblePoints, view, w, h }, (bytes) => {
        // The land test is chosen by the degrees of longitude in one image pixel: a view of 10°
        // painted 250 pixels wide gives 0.04.
        if (isLandReady()) clearLand(bytes, { w, h, view }, landTestFor((view.east - view.west) / w));
        replaceBy(imageOverlay(bytes, w, h, bounds));
      });
    },
    close: painter.end,
  };
}

/** The points in or near the view, shifted to the copies of the world that the chart shows. */
function copiesWithin(view: Box, points: readonly HeatmapPoint[], reachDeg: number): HeatmapPoint[] {
  // One point can yield several copies when the view is wide enough to show its place more than
  // once, or none when it is out of reach.
  return points.flatMap((point) => {
    if (point.lat < view.south - reachDeg || point.lat > view.north + reachDeg) return [];
    const shifts = shiftsIntoView(view, point.lng - reachDeg, point.lng + reachDeg);
    return shifts.map((shift) => ({ ...point, lng: point.lng + shift }));
  });
}

function imageOverlay(
  bytes: Uint8ClampedArray<ArrayBuffer>,
  w: number,
  h: number,
  bounds: LatLngBounds,
): SVGOverlay {
  const canvas = document.createElement('canvas');
  canvas.width = w;
  canvas.height = h;
  // ImageData demands exactly 4 × w × h bytes, so the size must be the one that was sent to the
  // painter.
  canvas.getContext('2d')?.putImageData(new ImageData(bytes, w, h), 0, 0);
  // Leaflet stretches any element over the bounds, though its type allows only SVG.
  return new SVGOverlay(canvas as unknown as SVGElement, bounds, { interactive: false });
}
