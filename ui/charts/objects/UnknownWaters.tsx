/*
 * Fills the canvas with a hatch pattern, then erases it over the coverage of each cell, so that
 * the rest stays hatched. The outlines are prepared once per list of cells and reused by each
 * paint. Painting also decides whether the view has unknown waters, and that state becomes the
 * message passed to useReportState. The component itself renders nothing.
 */
import { useEffect, useMemo, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { useChartCanvas } from '../../core/map/canvas/ChartCanvas';
import type { Frame } from '../../core/map/canvas/mercator';
import { isOnOutline, outlineOf, traceOutline, turnsInto } from '../../core/map/places/outline';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { drawHatch, HATCH_PX } from '../hatch';
import { pathOf } from './mergeObjects';
import { known } from './texts';
import { followCharts, useChartObjects } from './useChartObjects';

/** Farther out, charts of single harbours are specks. */
const MIN_ZOOM = 8;

/** Where to look whether all of the view is known: the frame reaches a little beyond it. */
const LOOKS = [0.13, 0.25, 0.38, 0.5, 0.62, 0.75, 0.87];

/**
 * Hatches the waters of which no chart cell tells anything: without marks, wrecks and bans they would read as free of
 * them.
 */
export function UnknownWaters() {
  const t = useText();
  const cells = useChartObjects((s) => s.objects.cells);
  const isRead = useChartObjects((s) => s.unread.length === 0);
  useEffect(followCharts, []);
  const [isHatched, setIsHatched] = useState(false);
  const painter = useMemo(() => {
    const covered = (cells ?? []).flatMap(({ coverage }) =>
      coverage.flatMap((area) => outlineOf({ lat: 0, lng: 0, area: area.map(pathOf) }) ?? []),
    );
    const hatch = drawHatch();
    const isKnown = (frame: Frame, x: number, y: number) =>
      covered.some((outline) => isOnOutline(frame, outline, x, y, 0));
    return {
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        const isNear = frame.zoom >= MIN_ZOOM && cells !== undefined && cells.length > 0;
        // Runs before the early return, so that zooming out also clears the message. React ignores
        // an unchanged value, so repeated paints don't render again.
        setIsHatched(
          isNear && LOOKS.some((x) => LOOKS.some((y) => !isKnown(frame, x * frame.width, y * frame.height))),
        );
        if (!isNear) return false;
        const pattern = context.createPattern(hatch, 'repeat');
        if (!pattern) return false;
        // The shift ties the hatch to the map instead of the frame. The remainder keeps it below
        // one tile.
        pattern.setTransform(new DOMMatrix().translate(-frame.left % HATCH_PX, -frame.top % HATCH_PX));
        context.fillStyle = pattern;
        context.fillRect(0, 0, frame.width, frame.height);
        context.globalCompositeOperation = 'destination-out';
        context.fillStyle = '#000';
        for (const outline of covered) {
          // Each outline needs a path of its own: with the even-odd rule, two overlapping cells in
          // one path would cancel out and leave their overlap hatched.
          context.beginPath();
          for (const turn of turnsInto(frame, outline)) traceOutline(context, frame, outline, turn);
          context.fill('evenodd');
        }
        // Otherwise the next fill on this context would erase too.
        context.globalCompositeOperation = 'source-over';
        return true;
      },
    };
  }, [cells]);
  useChartCanvas(painter, 'overlayPane');

  const state = useMemo((): AnswerState | null => {
    // An empty list means that there are no charts only if none failed to be read.
    if (cells?.length === 0 && isRead) return { phase: 'nothing', reason: t(known.noCharts) };
    return isHatched ? { phase: 'nothing', reason: t(known.hatched) } : null;
  }, [cells, isRead, isHatched, t]);
  useReportState(state);
  return null;
}
