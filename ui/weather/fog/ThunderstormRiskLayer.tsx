import { useCallback, useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { GridLayer } from '../../core/map/GridLayer';
import { useZoom } from '../../core/map/useChartView';
import { useZoomNote } from '../../core/map/useZoomNote';
import { useLayerTime } from '../../core/session/useLayerTime';
import { momentOfDay, utcMidnight } from '../../core/session/useShown';
import { momentText } from '../momentText';
import { nodesOf } from '../passage/lattice';
import { worstAt } from '../view/moment';
import { useViewForecast } from '../view/useViewWeather';
import { thunder as texts } from './texts';
import { capeRiskLevel } from './thunder';
import { drawUnknown } from './unknownMark';

const LOWEST_ZOOM = 5;
/** Radius as a fraction of the distance to the next place, which leaves a gap between circles. */
const REACH = 0.4;

interface ThunderMark extends LatLng {
  /** The day's highest value in J/kg; NaN if unknown. */
  cape: number;
}

const lookOf = (radiusPx: number): MarkLook<ThunderMark> => ({
  draw(context, { cape }) {
    if (Number.isNaN(cape)) return drawUnknown(context);
    const level = capeRiskLevel(cape);
    if (!level) return;
    context.beginPath();
    context.arc(0, 0, radiusPx, 0, 2 * Math.PI);
    context.globalAlpha = 0.25;
    context.fillStyle = level.colour;
    context.fill();
    context.globalAlpha = 0.6;
    context.strokeStyle = level.colour;
    context.lineWidth = 1;
    context.stroke();
    context.globalAlpha = 1;
    if (level.id === 'high' || level.id === 'extreme') drawBolt(context, level.id === 'high' ? 18 : 24);
  },
  radiusPx,
});

/** Draws a flash of lightning with a dark outline. */
function drawBolt(context: CanvasRenderingContext2D, heightPx: number) {
  const unit = heightPx / 20;
  const corners = [
    [2, -10],
    [-6, 2],
    [-1, 2],
    [-3, 10],
    [6, -3],
    [1, -3],
  ];
  context.beginPath();
  for (const [x = 0, y = 0] of corners) context.lineTo(x * unit, y * unit);
  context.closePath();
  context.strokeStyle = '#0a1628';
  context.lineWidth = 3;
  context.stroke();
  context.fillStyle = '#fde047';
  context.fill();
}

/** Layer with the risk of thunderstorms on the shown day, of today in the hours left, from the energy in the air (CAPE). */
export function ThunderstormRiskLayer() {
  const t = useText();
  const zoom = useZoom();
  useZoomNote(t(texts.layer), zoom < LOWEST_ZOOM);
  return zoom >= LOWEST_ZOOM && <ThunderMarks zoom={zoom} />;
}

const isRisk = (cape: number) => capeRiskLevel(cape) !== null;

function ThunderMarks({ zoom }: { zoom: number }) {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(HOUR_MS);
  const day = utcMidnight(useLayerTime().at);
  const moment = useMemo(() => momentOfDay(day, now), [day, now]);
  const { grid } = useViewForecast('cape', moment);
  const marks = useMemo(() => {
    const capes = grid && worstAt(grid, 'cape', moment, 'highest', isRisk);
    if (!capes) return [];
    const places = nodesOf(grid).map((place, i) => ({ ...place, cape: capes[i] as number }));
    return places.filter(({ cape }) => Number.isNaN(cape) || capeRiskLevel(cape));
  }, [grid, moment]);
  const stepDeg = grid?.latStep ?? 1;
  const look = useMemo(() => lookOf((REACH * stepDeg * 256 * 2 ** zoom) / 360), [stepDeg, zoom]);
  const tooltipHtml = useCallback(
    ({ cape }: ThunderMark) => {
      const level = capeRiskLevel(cape);
      if (!level) return t(texts.unknown);
      return `<b>CAPE: ${Math.round(cape)} J/kg</b><br><span class="scaled" style="--scale: ${level.colour}">${t(texts[level.id])}</span><br>${momentText(moment, language)}`;
    },
    [t, moment, language],
  );
  return <GridLayer symbols={marks} look={look} tooltipHtml={tooltipHtml} />;
}
