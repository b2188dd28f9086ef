import { useCallback, useEffect, useState } from 'react';
import { isLand } from '../../../common/land/landTest';
import { foldLongitude, shiftsIntoView } from '../../../common/sphere';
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
  mercatorX,
  mercatorY,
  xInFrame,
} from '../../core/map/canvas/mercator';
import { useRestingView } from '../../core/map/useChartView';
import { useReportState } from '../../core/net/reportState';
import { callWorker } from '../../core/workerCalls';
import { useLandCut } from '../../geo/land/useLandCut';
import { useLandReady } from '../../geo/land/useLandReady';
import { monthText, signedText } from '../climateWords';
import { monthToShow, SEASONAL_UNITS, type SeasonalVariable } from './seasonal';
import { seasonalContourStyle } from './seasonalColours';
import type { SeasonalContour } from './seasonalContours';
import type { ContourQuestion } from './seasonalContoursWorker';
import { seasonalField } from './seasonalField';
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
  contours: readonly { level: number; area: Path2D; outline: Path2D }[];
}

/** What the tooltip tells of the place below the pointer. */
interface Pointed {
  lat: number;
  lng: number;
  level: number;
}
const NO_MARKS: readonly Pointed[] = [];
const NO_LOOK: MarkLook<Pointed> = { draw() {}, radiusPx: 0 };

/** Paths are kept as on a chart of so many pixels, and enlarged to the one that is shown. */
const WORLD_PX = 4096;
const [toX, toY] = [(lng: number) => mercatorX(lng) * WORLD_PX, (lat: number) => mercatorY(lat) * WORLD_PX];

/** An outline leaves out where a contour is only cut off: at the end of what is known, which runs along the grid. */
function pathsOf({ level, rings }: SeasonalContour): Drawn['contours'][number] {
  const [area, outline] = [new Path2D(), new Path2D()];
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

/** A path as the frame shows it, also where that is more than once. */
function inFrame(path: Path2D, frame: Frame): Path2D {
  const shown = new Path2D();
  const scale = frame.worldPx / WORLD_PX;
  // Contours begin at the Earth's cut and go once round.
  for (const shift of shiftsIntoView(boxOfFrame(frame), -180, 540))
    shown.addPath(path, new DOMMatrix([scale, 0, 0, scale, xInFrame(frame, shift - 180), -frame.top]));
  return shown;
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
      // A new issue also comes to a chart that nobody moves.
      if (!ended.signal.aborted) timer = setTimeout(run, isWhole ? DAY_MS : AGAIN_MS);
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
    if (!isLandKnown) return;
    const { variable, months } = forecast;
    const field = seasonalField(forecast, month, isLand);
    if (!field) return setDrawn(null);
    const ended = new AbortController();
    askWorker<SeasonalContour[]>({ field, variable }, ended.signal).then(
      (contours) => setDrawn({ variable, month: months[month] ?? 0, contours: contours.map(pathsOf) }),
      (error) => ended.signal.aborted || console.error(error),
    );
    return () => ended.abort();
  }, [forecast, month, isLandKnown]);

  const cutLand = useLandCut();
  const paint = useCallback(
    (context: CanvasRenderingContext2D, frame: Frame) => {
      if (!drawn) return false;
      for (const { level, area, outline } of drawn.contours) {
        const { fill, line, dash } = seasonalContourStyle(drawn.variable, level);
        context.fillStyle = fill;
        context.fill(inFrame(area, frame), 'evenodd');
        context.strokeStyle = line;
        context.lineWidth = 1.5;
        context.setLineDash(dash);
        context.stroke(inFrame(outline, frame));
      }
      context.setLineDash([]);
      cutLand(context, frame);
      return true;
    },
    [drawn, cutLand],
  );
  const findBelow = useCallback(
    (frame: Frame, x: number, y: number): Pointed | null => {
      const at = { lat: latInFrame(frame, y), lng: lngInFrame(frame, x) };
      if (isLand(at.lat, foldLongitude(at.lng))) return null;
      const context = new OffscreenCanvas(1, 1).getContext('2d');
      const inside = drawn?.contours.findLast(({ area }) =>
        [0, 360].some((turn) =>
          context?.isPointInPath(area, toX(foldLongitude(at.lng) + turn), toY(at.lat), 'evenodd'),
        ),
      );
      return inside ? { ...at, level: inside.level } : null;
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
      tooltipHtml={tell}
      pane="overlayPane"
      className={LETS_MENU_THROUGH}
    />
  );
}
