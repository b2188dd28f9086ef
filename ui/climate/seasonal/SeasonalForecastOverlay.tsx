import { useCallback, useEffect, useState } from 'react';
import { shiftsIntoView } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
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
  xInFrame,
  yInFrame,
} from '../../core/map/canvas/mercator';
import { useRestingView } from '../../core/map/useChartView';
import { useReportState } from '../../core/net/reportState';
import { callWorker } from '../../core/workerCalls';
import { useLandReady } from '../../geo/land/useLandReady';
import { monthText, signedText } from '../climateWords';
import { monthToShow, SEASONAL_UNITS, type SeasonalVariable } from './seasonal';
import { seasonalContourStyle } from './seasonalColours';
import type { SeasonalContour } from './seasonalContours';
import type { ContourQuestion } from './seasonalContoursWorker';
import { seasonal as texts } from './seasonalTexts';
import { loadSeasonal, useSeasonal } from './useSeasonal';
import { VARIABLE_TEXTS } from './variableNames';

/** Each question costs the service much. */
const REST_MS = 800;
/** A boat's network comes and goes. */
const AGAIN_MS = 60_000;

const askWorker = callWorker<ContourQuestion>(
  'Seasonal contours',
  () => new Worker(new URL('./seasonalContoursWorker.ts', import.meta.url), { type: 'module' }),
);

interface Drawn {
  variable: SeasonalVariable;
  month: number;
  contours: readonly SeasonalContour[];
}

/** What the tooltip tells of the place below the pointer. */
interface Pointed {
  lat: number;
  lng: number;
  level: number;
}
const NO_MARKS: readonly Pointed[] = [];
const NO_LOOK: MarkLook<Pointed> = { draw() {}, radiusPx: 0 };

/** An outline leaves out where a contour is only cut off: at the end of what is known, which runs north and south. */
function pathOf({ rings }: SeasonalContour, frame: Frame, isOutline = false): Path2D {
  const path = new Path2D();
  const lngs = (rings[0] ?? []).map(([, lng]) => lng);
  for (const shift of shiftsIntoView(boxOfFrame(frame), Math.min(...lngs), Math.max(...lngs)))
    for (const ring of rings) {
      for (const [i, [lat, lng]] of ring.entries()) {
        const [x, y] = [xInFrame(frame, lng + shift), yInFrame(frame, lat)];
        const isCut = isOutline && ring[i - 1]?.[1] === lng;
        if (i === 0 || isCut) path.moveTo(x, y);
        else path.lineTo(x, y);
      }
      if (!isOutline) path.closePath(); // a ring ends where it begins
    }
  return path;
}

/** Where the coming months are expected to differ from the usual ones. */
export function SeasonalForecastOverlay() {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(DAY_MS);
  const view = useRestingView(REST_MS);
  const isLandKnown = useLandReady();
  const { variable, forecast, state, month: chosen } = useSeasonal();
  useReportState(state);
  useEffect(() => {
    if (!isLandKnown) return;
    const ended = new AbortController();
    let timer: ReturnType<typeof setTimeout> | undefined;
    const load = async () => {
      const isWhole = await loadSeasonal(view, variable, ended.signal);
      if (!isWhole && !ended.signal.aborted) timer = setTimeout(run, AGAIN_MS);
    };
    const run = () => void load().catch(() => {}); // rejects only when it was cancelled
    run();
    return () => {
      ended.abort();
      clearTimeout(timer);
    };
  }, [view, variable, isLandKnown]);

  const [drawn, setDrawn] = useState<Drawn | null>(null);
  const month = forecast && monthToShow(forecast, chosen, now);
  useEffect(() => {
    if (!forecast || month === null) return setDrawn(null);
    const ended = new AbortController();
    askWorker<SeasonalContour[]>({ forecast, month }, ended.signal).then(
      (contours) => setDrawn({ variable: forecast.variable, month: forecast.months[month] ?? 0, contours }),
      (error) => ended.signal.aborted || console.error(error),
    );
    return () => ended.abort();
  }, [forecast, month]);

  const paint = useCallback(
    (context: CanvasRenderingContext2D, frame: Frame) => {
      for (const contour of drawn?.contours ?? []) {
        const { fill, line, dash } = seasonalContourStyle(drawn?.variable ?? 'wind', contour.level);
        context.fillStyle = fill;
        context.fill(pathOf(contour, frame), 'evenodd');
        context.strokeStyle = line;
        context.lineWidth = 1.5;
        context.setLineDash(dash);
        context.stroke(pathOf(contour, frame, true));
      }
      context.setLineDash([]);
      return (drawn?.contours.length ?? 0) > 0;
    },
    [drawn],
  );
  const findBelow = useCallback(
    (frame: Frame, x: number, y: number): Pointed | null => {
      const context = new OffscreenCanvas(1, 1).getContext('2d');
      const inside = drawn?.contours.findLast((contour) =>
        context?.isPointInPath(pathOf(contour, frame), x, y, 'evenodd'),
      );
      return inside ? { lat: latInFrame(frame, y), lng: lngInFrame(frame, x), level: inside.level } : null;
    },
    [drawn],
  );
  if (!drawn) return null;
  const tell = ({ level }: Pointed) =>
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
      tell={tell}
      pane="overlayPane"
      className={LETS_MENU_THROUGH}
    />
  );
}
