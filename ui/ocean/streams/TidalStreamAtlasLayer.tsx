import { memo, useCallback, useEffect, useMemo, useState } from 'react';
import { boxContains } from '../../../common/sphere';
import { formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { ChartPopup } from '../../core/map/ChartPopup';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { drawArrow } from '../../core/map/canvas/shapes';
import { GridLayer } from '../../core/map/GridLayer';
import { escapeHtml } from '../../core/map/markup';
import { useRestingView, useZoom } from '../../core/map/useChartView';
import { useZoomNote } from '../../core/map/useZoomNote';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { layers, stations, atlas as texts } from '../texts';
import { AtlasTable } from './AtlasTable';
import {
  HIGH_WATER_COLUMN,
  loadTidalStreamAtlas,
  type TidalStreamAtlasPoint,
  tidalStreamSpeedColor,
} from './atlas';
import { atlasHourText } from './C2dCurrentsLegend';
import { useAtlasHour, useC2dCurrentsFilter } from './useC2dCurrentsFilter';

export const TIDAL_ATLAS_ARROW_MIN_ZOOM = 10;
const REST_MS = 400;
/** Knots. Less is no stream worth an arrow. */
const LEAST_KN = 0.2;

interface Arrow extends TidalStreamAtlasPoint {
  rate: number;
  direction: number;
  neapRate: number | null;
}

const ARROW: MarkLook<Arrow> = {
  draw: (context, { rate, direction }) =>
    drawArrow(context, {
      towards: direction,
      lengthPx: Math.min(28, 12 + 2.5 * rate),
      colour: tidalStreamSpeedColor(rate),
    }),
  radiusPx: 12,
};

function arrowsAt(points: readonly TidalStreamAtlasPoint[], hour: number): Arrow[] {
  return points.flatMap((point) => {
    const column = hour + HIGH_WATER_COLUMN;
    const [rate = 0, direction = 0] = point.ve[column] ?? [];
    const neapRate = point.me?.[column]?.[0] ?? null;
    return rate < LEAST_KN ? [] : [{ ...point, rate, direction, neapRate }];
  });
}

function tellArrow({ name, rate, direction, neapRate }: Arrow, hour: number, t: TextLookup): string {
  const stream = `${formatNumber(rate)} kts / ${direction}°`;
  const neaps = neapRate === null ? '' : ` (${t(texts.neapRate, { rate: neapRate })})`;
  return [
    escapeHtml(name),
    `<b class="scaled" style="--scale: ${tidalStreamSpeedColor(rate)}">${stream}</b> · ${atlasHourText(hour, t)}${neaps}`,
  ].join('<br>');
}

/** The tidal streams at a chosen hour from high water. */
export const TidalStreamAtlasLayer = memo(() => {
  const t = useText();
  const zoom = useZoom();
  const hour = useAtlasHour((s) => s.hour);
  const isVisible = useC2dCurrentsFilter((s) => s.visible.has('current'));
  const { points, state, retry } = useAtlas();
  const isNear = zoom >= TIDAL_ATLAS_ARROW_MIN_ZOOM;
  const view = useRestingView(REST_MS);
  const hasPoint = useMemo(() => points.some(({ lat, lng }) => boxContains(view, lat, lng)), [points, view]);
  const none = useMemo((): AnswerState => ({ phase: 'nothing', reason: t(stations.none) }), [t]);
  useReportState(state === READY && isNear && !hasPoint ? none : state, retry);
  useZoomNote(t(layers.c2d), isVisible && !isNear);
  const arrows = useMemo(
    () => (isVisible && isNear ? arrowsAt(points, hour) : []),
    [points, isVisible, isNear, hour],
  );
  const tell = useCallback((arrow: Arrow) => tellArrow(arrow, hour, t), [hour, t]);
  const [open, setOpen] = useState<TidalStreamAtlasPoint | null>(null);
  const close = useCallback(() => setOpen(null), []);
  return (
    <>
      <GridLayer symbols={arrows} look={ARROW} tell={tell} choose={setOpen} />
      {open && (
        <ChartPopup key={open.name} at={open} above={ARROW.radiusPx} title={open.name} onClose={close}>
          <AtlasTable point={open} hour={hour} />
        </ChartPopup>
      )}
    </>
  );
});

const LOADING: AnswerState = { phase: 'loading' };
const READY: AnswerState = { phase: 'ready', fetchedAt: null, isOld: false };

function useAtlas() {
  const t = useText();
  const [points, setPoints] = useState<readonly TidalStreamAtlasPoint[]>([]);
  const [state, setState] = useState(LOADING);
  const load = useCallback(() => {
    setState(LOADING);
    loadTidalStreamAtlas().then(
      (found) => {
        setPoints(found);
        setState(READY);
      },
      () => setState({ phase: 'failed', reason: t(texts.failed) }),
    );
  }, [t]);
  useEffect(load, [load]);
  return { points, state, retry: load };
}
