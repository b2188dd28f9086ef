/*
 * Draws the tidal-stream atlas as arrows and opens a table for the point that is clicked. Each
 * point is tabulated by the hour from high water at its reference port, so the layer first needs
 * that hour: either the one fixed in the legend for all ports, or one worked out per port by
 * `useHighWaters` for the points in view. `hourShownAt` joins both sources and feeds the arrows,
 * the popup and the reported state. In return, an effect writes the hour at the port of the point
 * nearest to the centre into `useAtlasHour` for the legend. Below the minimum zoom no arrows are
 * made and a zoom note is given instead.
 */
import { memo, useCallback, useEffect, useMemo, useState } from 'react';
import { boxContains, haversineNm, type LatLng } from '../../../common/sphere';
import { formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { ChartPopup } from '../../core/map/ChartPopup';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { drawArrow } from '../../core/map/canvas/shapes';
import { GridLayer } from '../../core/map/GridLayer';
import { escapeHtml } from '../../core/map/markup';
import { useRestingView, useZoom } from '../../core/map/useChartView';
import { useZoomNote } from '../../core/map/useZoomNote';
import { type AnswerState, LOADING, READY } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { stations, atlas as texts } from '../oceanTexts';
import { layers } from '../texts';
import { useTideTime } from '../tides/useTideHeights';
import { AtlasTable } from './AtlasTable';
import { HIGH_WATER_COLUMN, type TidalStreamAtlasPoint, tidalStreamSpeedColor } from './atlas';
import { atlasHourText } from './C2dCurrentsLegend';
import { useAtlasHour, useC2dCurrentsFilter } from './useC2dCurrentsFilter';
import { useHighWaters } from './useHighWaters';
import { useTidalStreamAtlas } from './useTidalStreamAtlas';

export const TIDAL_ATLAS_ARROW_MIN_ZOOM = 10;
const REST_MS = 400;
/** Minimum speed of a stream that gets an arrow. */
const MIN_ARROW_KN = 0.2;

/**
 * An arrow keeps all fields of its point, so a clicked arrow can be stored as the open point and
 * shown in `AtlasTable` without another lookup.
 */
interface Arrow extends TidalStreamAtlasPoint {
  rate: number;
  direction: number;
  /**
   * Null if the point has no neap table or no entry in it for this hour.
   */
  neapRate: number | null;
  /** Hours from high water at the reference port. */
  hour: number;
}

const ARROW: MarkLook<Arrow> = {
  // The length is capped at 28 px, which is reached at 6.4 knots: 2 knots give 17 px.
  draw: (context, { rate, direction }) =>
    drawArrow(context, {
      towards: direction,
      lengthPx: Math.min(28, 12 + 2.5 * rate),
      colour: tidalStreamSpeedColor(rate),
    }),
  radiusPx: 12,
};

/**
 * The arrows for the atlas's points. `hourAt` returns the hours from high water at a port. A point is left out if they are
 * unknown for its reference port.
 */
function arrowsOf(
  points: readonly TidalStreamAtlasPoint[],
  hourAt: (port: string) => number | null,
): Arrow[] {
  return points.flatMap((point) => {
    const hour = hourAt(point.ref);
    if (hour === null) return [];
    // Hours from -6 to 6 become indexes 0 to 12.
    const column = hour + HIGH_WATER_COLUMN;
    // An hour outside the table yields the rate 0, which falls below the minimum, so the point is
    // dropped instead of causing an error.
    const [rate = 0, direction = 0] = point.ve[column] ?? [];
    const neapRate = point.me?.[column]?.[0] ?? null;
    // The test looks at the springs rate only. A rate of exactly 0.2 knots still gets an arrow.
    return rate < MIN_ARROW_KN ? [] : [{ ...point, rate, direction, neapRate, hour }];
  });
}

/**
 * Builds HTML, so the names of the place and the port are escaped. The rate at springs is the main
 * figure; the neap rate follows in brackets if there is one.
 */
function arrowTooltip({ name, ref, rate, direction, neapRate, hour }: Arrow, t: TextLookup): string {
  const stream = `${formatNumber(rate)} kts / ${direction}°`;
  const neaps = neapRate === null ? '' : ` (${t(texts.neapRate, { rate: neapRate })})`;
  return [
    escapeHtml(name),
    `<b class="scaled" style="--scale: ${tidalStreamSpeedColor(rate)}">${stream}</b> · ${atlasHourText(hour, t)} ${escapeHtml(ref)}${neaps}`,
  ].join('<br>');
}

/**
 * Map layer: the tidal-stream atlas at the time shown, or at the hour from high water that was chosen in its legend. The code
 * calls the atlas "C2d".
 */
export const TidalStreamAtlasLayer = memo(() => {
  const t = useText();
  const zoom = useZoom();
  const chosenHour = useAtlasHour((s) => s.hour);
  const timeMs = useTideTime();
  const isVisible = useC2dCurrentsFilter((s) => s.visible.has('current'));
  const { points, state, retry } = useTidalStreamAtlas();
  const isNear = zoom >= TIDAL_ATLAS_ARROW_MIN_ZOOM;
  const view = useRestingView(REST_MS);
  // Empty when zoomed out, which also keeps `useHighWaters` from being given any points there.
  const inView = useMemo(
    () => (isNear ? points.filter(({ lat, lng }) => boxContains(view, lat, lng)) : NONE),
    [points, view, isNear],
  );
  // With a fixed hour no high water is needed, so no points are passed. `NONE` is one shared
  // array: a new `[]` on each render would look like a changed input.
  const { hourAt, isLoading } = useHighWaters(chosenHour === null ? inView : NONE, timeMs);
  // A fixed hour of 0 must win over the chart's time, hence `??`.
  const hourShownAt = useCallback((port: string) => chosenHour ?? hourAt(port), [chosenHour, hourAt]);
  useReportState(
    useMemo((): AnswerState => {
      // Loading and failure of the atlas itself come first. When zoomed out the state is left as
      // it is, since `useZoomNote` explains the missing arrows.
      if (state !== READY || !isNear) return state;
      if (inView.length === 0) return { phase: 'nothing', reason: t(stations.none) };
      // A single port in view without a known hour is enough to go on to the next line, even if
      // the other points have arrows. With a fixed hour this test passes for all of them.
      if (inView.every(({ ref }) => hourShownAt(ref) !== null)) return state;
      return isLoading ? LOADING : { phase: 'nothing', reason: t(texts.noHighWater) };
    }, [state, isNear, inView, hourShownAt, isLoading, t]),
    retry,
  );
  // For the legend, which shows the hour at one port.
  useEffect(() => {
    const lat = (view.south + view.north) / 2;
    const lng = (view.west + view.east) / 2;
    const distanceNm = (point: LatLng) => haversineNm(lat, lng, point.lat, point.lng);
    // `toSorted` makes a copy; sorting in place would change the memoised `inView`, or even
    // `NONE`. With no point in view the port is undefined.
    const port = inView.toSorted((a, b) => distanceNm(a) - distanceNm(b))[0]?.ref;
    // Asks `hourAt` and not `hourShownAt`, as `ofChart` stands for the hour at the chart's time
    // and must not repeat the sailor's choice.
    const hour = port === undefined ? null : hourAt(port);
    // The store merges this into its state, so the chosen `hour` stays as it was.
    useAtlasHour.setState({ ofChart: port === undefined || hour === null ? null : { port, hour } });
  }, [inView, view, hourAt]);
  useZoomNote(t(layers.c2d), isVisible && !isNear);
  // Made from all points and not from `inView`, so moving the chart doesn't by itself require new
  // arrows. `arrowsOf` drops those whose port has no known hour.
  const arrows = useMemo(
    () => (isVisible && isNear ? arrowsOf(points, hourShownAt) : []),
    [points, isVisible, isNear, hourShownAt],
  );
  const tooltipHtml = useCallback((arrow: Arrow) => arrowTooltip(arrow, t), [t]);
  const [open, setOpen] = useState<TidalStreamAtlasPoint | null>(null);
  const close = useCallback(() => setOpen(null), []);
  // The popup depends on `open` and not on the arrows, so it stays when its arrow disappears, and
  // its highlighted hour follows the chart or the legend. The name as key makes React build a new
  // popup when another point is chosen.
  return (
    <>
      <GridLayer symbols={arrows} look={ARROW} tooltipHtml={tooltipHtml} choose={setOpen} />
      {open && (
        <ChartPopup
          key={open.name}
          position={open}
          markHalfHeightPx={ARROW.radiusPx}
          title={open.name}
          onClose={close}
        >
          <AtlasTable point={open} hour={hourShownAt(open.ref)} />
        </ChartPopup>
      )}
    </>
  );
});

/**
 * Can be declared after the component because it is read only when the component renders, by which
 * time the module has been evaluated.
 */
const NONE: readonly TidalStreamAtlasPoint[] = [];
