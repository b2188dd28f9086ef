import { useEffect, useMemo } from 'react';
import { landTestFor } from '../../../common/land/landTest';
import { useChartCanvas } from '../../core/map/canvas/ChartCanvas';
import type { Frame } from '../../core/map/canvas/mercator';
import { useLightChart } from '../../core/map/useLightChart';
import { useLandReady } from '../../geo/land/useLandReady';
import type { WeatherGrid } from '../passage/weatherGrid';
import { flowOf } from './flowOf';
import { Motion } from './Motion';
import { CELL_PX, motionField } from './motionField';
import { MOTION_LOOKS, type MotionLook, type MotionLookId } from './motionLooks';

/** On a chart so far out that the forecast is narrower, nobody could see which way anything moves. */
const LEGIBLE_PX = 80;

interface MotionLayerProps {
  look: MotionLookId;
  grid: WeatherGrid | null;
  /** The time to read from the grid. */
  timeMs: number;
}

/** Animates the wind or waves of a weather grid over the sea. */
export function MotionLayer({ look: id, grid, timeMs }: MotionLayerProps) {
  const look: MotionLook = MOTION_LOOKS[id];
  const motion = useMemo(() => new Motion(look), [look]);
  const isLandKnown = useLandReady();
  const isLight = useLightChart();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new painter makes `motion` choose its colours again
  const painter = useMemo(() => {
    if (!grid || !isLandKnown) return null;
    return {
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        const widthPx = ((grid.bounds.east - grid.bounds.west) / 360) * frame.worldPx;
        if (widthPx < LEGIBLE_PX) {
          motion.stop();
          return false;
        }
        const flowAt = flowOf(grid, look, timeMs, landTestFor((CELL_PX * 360) / frame.worldPx));
        return motion.show(context, frame, motionField(frame, flowAt, look.pxPerUnit));
      },
    };
  }, [motion, look, grid, timeMs, isLandKnown, isLight]);
  useEffect(() => {
    if (!painter) motion.stop();
  }, [motion, painter]);
  useEffect(() => () => motion.stop(), [motion]);
  useChartCanvas(painter, 'overlayPane');
  return null;
}
