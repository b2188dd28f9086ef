/*
 * Draws current arrows and race warnings in the Strait of Gibraltar, and only while the resting
 * map view overlaps it. `Strait` takes the grid nodes that lie on water, looks up a current for
 * each from the weather already loaded, and gives the arrows and the fixed hotspots to one
 * `GridLayer`. Through `useStraitInView` the overlay tells others whether the strait is visible
 * and ends the hold on the view when the user drags the chart.
 */
import { memo, useCallback, useEffect, useMemo } from 'react';
import { useMap } from 'react-leaflet';
import { isLand } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { drawArrow } from '../../core/map/canvas/shapes';
import { GridLayer } from '../../core/map/GridLayer';
import { escapeHtml } from '../../core/map/markup';
import { useRestingView } from '../../core/map/useChartView';
import { type AnswerState, READY } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { useLandReady } from '../../geo/land/useLandReady';
import { useLoadedWeather } from '../../weather/at/useWeatherAt';
import { type CurrentEstimate, resolveCurrentAt } from '../currents/currentSources';
import { strait as texts } from '../oceanTexts';
import { useTideTime } from '../tides/useTideHeights';
import { GIBRALTAR_HOTSPOTS, overlapsStrait, type StraitHotspot, straitNodes } from './strait';
import { useStraitInView } from './useStraitInView';

/**
 * The two kinds of mark are told apart by `current`: drawing and tooltip treat a mark without one
 * as a hotspot.
 */
type StraitMark = (LatLng & { current: CurrentEstimate }) | (StraitHotspot & { current?: undefined });

/** Minimum speed of a current that gets an arrow. */
const MIN_ARROW_KN = 0.1;
const REST_MS = 100;
const NODES = straitNodes();

/**
 * Bounds are exclusive, so exactly 2 knots already gets the colour of the 2 to 3 band.
 */
const speedColour = (knots: number) =>
  knots < 1 ? '#94a3b8' : knots < 2 ? '#60a5fa' : knots < 3 ? '#a78bfa' : '#ef4444';

/** A warning triangle, centred on the canvas origin. */
function drawHotspot(context: CanvasRenderingContext2D) {
  context.beginPath();
  context.moveTo(0, -12);
  context.lineTo(13, 11);
  context.lineTo(-13, 11);
  context.closePath();
  context.fillStyle = '#fb923c';
  context.strokeStyle = '#ffffff';
  context.lineWidth = 1.5;
  context.lineJoin = 'round';
  context.fill();
  context.stroke();
  context.fillStyle = '#0a1628';
  context.font = '700 15px B612, sans-serif';
  context.textAlign = 'center';
  // The baseline lies 8 px below the origin, which puts the sign in the wide lower part of the
  // triangle.
  context.fillText('!', 0, 8);
}

const LOOK: MarkLook<StraitMark> = {
  draw: (context, { current }) => {
    if (!current) return drawHotspot(context);
    const { velocity, direction } = current;
    // Grows by 4 px per knot and stops at 36 px: 3 knots give 24 px, and from 6 knots on the
    // length stays the same.
    const lengthPx = Math.min(36, 12 + 4 * velocity);
    drawArrow(context, { towards: direction, lengthPx, colour: speedColour(velocity) });
  },
  radiusPx: 14,
};

/** Map layer: currents and tide races of the Strait of Gibraltar. */
export const GibraltarStraitOverlay = memo(() => {
  const isInView = overlapsStrait(useRestingView(REST_MS));
  useEffect(() => {
    useStraitInView.setState({ isInView });
    // Also runs when the layer is removed; otherwise the store would go on reporting the strait as
    // visible.
    return () => useStraitInView.setState({ isInView: false });
  }, [isInView]);
  const map = useMap();
  useEffect(() => {
    // Leaflet fires `dragstart` for drags by the user, not for moves made by code, so keeping the
    // strait in sight does not release itself.
    const releaseChart = () => useStraitInView.setState({ isKeptInView: false });
    map.on('dragstart', releaseChart);
    return () => {
      map.off('dragstart', releaseChart);
    };
  }, [map]);
  return isInView ? <Strait /> : null;
});

function Strait() {
  const t = useText();
  const timeMs = useTideTime();
  const onHand = useLoadedWeather();
  const isLandKnown = useLandReady();
  const currents = useMemo(() => {
    // Until the land data is there, no node is tested and no arrow is drawn, while the hotspots
    // appear at once.
    const water = isLandKnown ? NODES.filter(({ lat, lng }) => !isLand(lat, lng)) : [];
    return water.flatMap((node) => {
      const current = resolveCurrentAt(onHand, node, timeMs);
      return current ? { ...node, current } : [];
    });
  }, [onHand, timeMs, isLandKnown]);
  const marks = useMemo(
    (): StraitMark[] => [
      ...currents.filter(({ current }) => current.velocity >= MIN_ARROW_KN),
      ...GIBRALTAR_HOTSPOTS,
    ],
    [currents],
  );
  // Counts currents before the speed filter, so slack water, with each current below 0.1 knots, is
  // not reported as missing data. Waiting for the land data avoids the same report while the list
  // is still empty for that reason.
  const isUnknown = isLandKnown && currents.length === 0;
  useReportState(
    useMemo(
      (): AnswerState => (isUnknown ? { phase: 'nothing', reason: t(texts.noCurrents) } : READY),
      [isUnknown, t],
    ),
  );
  // The result is inserted as HTML, so names, labels and translated texts are escaped, and only
  // the tags written here take effect.
  const tooltipHtml = useCallback(
    (mark: StraitMark) => {
      if (mark.current) {
        const { velocity, direction, label } = mark.current;
        return `${formatNumber(velocity, 1)} kts @ ${Math.round(direction)}°<br>${escapeHtml(label)}`;
      }
      const peak = t(texts.peak, { knots: mark.peakKt, phase: t(mark.phaseHint) });
      return `<b>${escapeHtml(mark.name)}</b><br>${escapeHtml(peak)}<br>${escapeHtml(t(mark.warning))}`;
    },
    [t],
  );
  return <GridLayer symbols={marks} look={LOOK} tooltipHtml={tooltipHtml} />;
}
