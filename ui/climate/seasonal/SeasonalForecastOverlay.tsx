import { useCallback, useEffect, useState } from 'react';
import { isLand } from '../../../common/land/landTest';
import { foldLongitude, type LatLng, shiftsIntoView } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { asyncEffect } from '../../core/asyncEffect';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { LETS_MENU_THROUGH } from '../../core/map/ChartMenu';
import { CanvasMarks, type MarkLook } from '../../core/map/canvas/CanvasMarks';
import {
  boxOfFrame,
  type Frame,
  latInFrame,
  lngInFrame,
  mercatorX,
  mercatorY,
  xInFrame,
} from '../../core/map/canvas/mercator';
import { useRestingView } from '../../core/map/useChartView';
import { pause } from '../../core/net/pause';
import { useReportState } from '../../core/net/reportState';
import { callWorker } from '../../core/workerCalls';
import { useLandCut } from '../../geo/land/useLandCut';
import { useLandReady } from '../../geo/land/useLandReady';
import { monthText, signedText } from '../climateWords';
import { monthToShow, SEASONAL_UNITS, type SeasonalForecast, type SeasonalVariable } from './seasonal';
import { seasonalContourStyle } from './seasonalColours';
import type { SeasonalContour } from './seasonalContours';
import type { ContourInput } from './seasonalContoursWorker';
import { seasonalField } from './seasonalField';
import { seasonal as texts } from './seasonalTexts';
import { loadSeasonal, useSeasonal } from './useSeasonal';
import { VARIABLE_TEXTS } from './variableNames';

/** Debounce time after the chart moves, because each request costs much of the service's quota. */
const REST_MS = 800;
const RETRY_MS = 60_000;

const askWorker = callWorker<ContourInput>(
  'Seasonal contours',
  () => new Worker(new URL('./seasonalContoursWorker.ts', import.meta.url), { type: 'module' }),
);

interface DrawnMonth {
  variable: SeasonalVariable;
  month: number;
  /** From the outermost to the innermost. */
  contours: readonly { level: number; area: Path2D; outline: Path2D }[];
}

/** The place below the pointer and the contour that it lies in, for the tooltip. */
interface ContourHit extends LatLng {
  level: number;
}
/** `CanvasMarks` is used for its canvas and tooltip only: this layer has no marks. */
const NO_MARKS: readonly ContourHit[] = [];
const NO_LOOK: MarkLook<ContourHit> = { draw() {}, radiusPx: 0 };

/** Paths are built once for a world of this width in pixels, and scaled to the chart when they are painted. */
const WORLD_PX = 4096;
const toX = (lng: number) => mercatorX(lng) * WORLD_PX;
const toY = (lat: number) => mercatorY(lat) * WORLD_PX;

/**
 * The paths of a contour. The outline leaves out the sides that run along the grid: there the contour is only cut
 * off, at the edge of the known data.
 */
function pathsOf({ level, rings }: SeasonalContour): DrawnMonth['contours'][number] {
  const area = new Path2D();
  const outline = new Path2D();
  for (const ring of rings) {
    for (let i = 0; i < ring.length; i += 2) {
      const [lng = 0, lat = 0] = ring.subarray(i, i + 2);
      const [x, y] = [toX(lng), toY(lat)];
      const isCut = ring[i - 2] === lng || ring[i - 1] === lat;
      if (i === 0) area.moveTo(x, y);
      else area.lineTo(x, y);
      if (i === 0 || isCut) outline.moveTo(x, y);
      else outline.lineTo(x, y);
    }
    area.closePath();
  }
  return { level, area, outline };
}

/** A path scaled and moved to the frame, repeated where the frame shows the Earth more than once. */
function inFrame(path: Path2D, frame: Frame): Path2D {
  const placedPath = new Path2D();
  const scale = frame.worldPx / WORLD_PX;
  // Contours begin at the grid's western edge and go once round the Earth, so all longitudes are between -180 and 540.
  for (const shift of shiftsIntoView(boxOfFrame(frame), -180, 540))
    placedPath.addPath(path, new DOMMatrix([scale, 0, 0, scale, xInFrame(frame, shift - 180), -frame.top]));
  return placedPath;
}

/** Loads the forecast for the chart's view into the store: every minute until it is complete, then daily for a new issue. */
function useSeasonalLoads(variable: SeasonalVariable) {
  const view = useRestingView(REST_MS);
  const isLandKnown = useLandReady();
  useEffect(() => {
    if (!isLandKnown) return;
    return asyncEffect(async (signal) => {
      for (;;) {
        const isComplete = await loadSeasonal(view, variable, signal);
        await pause(isComplete ? DAY_MS : RETRY_MS, signal);
      }
    });
  }, [view, variable, isLandKnown]);
}

/** The contours of one of the forecast's months, which a worker draws; null while there are none. */
function useDrawnMonth(forecast: SeasonalForecast | null, month: number | null): DrawnMonth | null {
  const isLandKnown = useLandReady();
  const [drawn, setDrawn] = useState<DrawnMonth | null>(null);
  useEffect(() => {
    if (!forecast || month === null) return setDrawn(null);
    if (!isLandKnown) return;
    const { variable, months } = forecast;
    const field = seasonalField(forecast, month, isLand);
    if (!field) return setDrawn(null);
    const abort = new AbortController();
    askWorker<SeasonalContour[]>({ field, variable }, abort.signal).then(
      (contours) => setDrawn({ variable, month: months[month] ?? 0, contours: contours.map(pathsOf) }),
      (error) => {
        if (!abort.signal.aborted) console.error(error);
      },
    );
    return () => abort.abort();
  }, [forecast, month, isLandKnown]);
  return drawn;
}

function paintContours(context: CanvasRenderingContext2D, frame: Frame, { contours, variable }: DrawnMonth) {
  for (const { level, area, outline } of contours) {
    const { fill, line, dash } = seasonalContourStyle(variable, level);
    context.fillStyle = fill;
    context.fill(inFrame(area, frame), 'evenodd');
    context.strokeStyle = line;
    context.lineWidth = 1.5;
    context.setLineDash(dash);
    context.stroke(inFrame(outline, frame));
  }
  context.setLineDash([]);
}

/** Hit test: the innermost contour at a place of the sea. */
function contourAt({ contours }: DrawnMonth, place: LatLng): ContourHit | null {
  const lng = foldLongitude(place.lng);
  if (isLand(place.lat, lng)) return null;
  const context = new OffscreenCanvas(1, 1).getContext('2d');
  const innermost = contours.findLast(({ area }) =>
    [0, 360].some((turn) => context?.isPointInPath(area, toX(lng + turn), toY(place.lat), 'evenodd')),
  );
  return innermost ? { ...place, level: innermost.level } : null;
}

/** Map layer: where a coming month is expected to differ from the usual, in wind, water temperature or pressure. */
export function SeasonalForecastOverlay() {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(DAY_MS);
  const { variable, forecast, state, month: chosenMonth } = useSeasonal();
  useReportState(state);
  useSeasonalLoads(variable);
  const drawn = useDrawnMonth(forecast, forecast && monthToShow(forecast, chosenMonth, now));
  const cutLand = useLandCut();
  const paint = useCallback(
    (context: CanvasRenderingContext2D, frame: Frame) => {
      if (!drawn) return false;
      paintContours(context, frame, drawn);
      cutLand(context, frame);
      return true;
    },
    [drawn, cutLand],
  );
  const findBelow = useCallback(
    (frame: Frame, x: number, y: number) =>
      drawn && contourAt(drawn, { lat: latInFrame(frame, y), lng: lngInFrame(frame, x) }),
    [drawn],
  );
  if (!drawn) return null;
  const tooltipHtml = ({ level }: ContourHit) =>
    [
      `<b>${monthText(drawn.month, language)} — ${t(VARIABLE_TEXTS[drawn.variable].label)}</b>`,
      level === 0
        ? t(texts.usual)
        : `${t(texts.anomaly, { value: `${signedText(level)} ${SEASONAL_UNITS[drawn.variable]}` })} (${t(level > 0 ? texts.above : texts.below)})`,
    ].join('<br>');
  return (
    <CanvasMarks
      marks={NO_MARKS}
      look={NO_LOOK}
      below={paint}
      findBelow={findBelow}
      tooltipHtml={tooltipHtml}
      pane="overlayPane"
      className={LETS_MENU_THROUGH}
    />
  );
}
