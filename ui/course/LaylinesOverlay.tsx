/*
 * Draws the laylines of each mark on the route, and for the next mark how far the boat is from
 * them. `useLaylineMarks` supplies the marks, the boat and the state of the wind data, and a
 * separate hook reports why something is absent. Marks and boat are drawn by two callbacks in
 * layer groups of their own, so a moving boat doesn't redraw marks whose figures are unchanged.
 * Both callbacks take their data as JSON text, so that equal figures count as no change.
 */
import { circleMarker, type LayerGroup, polygon, polyline, tooltip } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { destinationPointNm, type LatLng, unwrapLongitude } from '../../common/sphere';
import { formatLaylineEta } from '../core/i18n/durations';
import { formatNumber } from '../core/i18n/format';
import { type Text, type TextLookup, useText } from '../core/i18n/texts';
import { weatherNames } from '../core/i18n/weatherNames';
import chartLabel from '../core/map/chartLabel.module.css';
import { escapeHtml } from '../core/map/markup';
import { useZoom } from '../core/map/useChartView';
import { useLayerGroup } from '../core/map/useLayerGroup';
import type { AnswerState } from '../core/net/answer';
import { useReportState } from '../core/net/reportState';
import { laylines as texts } from './courseTexts';
import { approachTo, type Layline } from './laylines';
import { course } from './texts';
import { type LaylineMark, useLaylineMarks } from './useLaylineMarks';
import { type PlaceOnChart, usePlaceOnChart } from './usePlaceOnChart';

/**
 * Applied to both sides of a layline, so the cone is 16° wide.
 */
const LAYLINE_WIND_CONE_DEG = 8;

/** Each style applies up to its zoom level; laylines are longer and thicker on a small scale. */
const STYLES = [
  { zoom: 6, lengthNm: 40, weight: 5, dashArray: '14 8', radius: 8 },
  { zoom: 7, lengthNm: 25, weight: 4, dashArray: '12 7', radius: 7 },
  { zoom: 8, lengthNm: 15, weight: 3.5, dashArray: '12 6', radius: 6 },
  { zoom: 9, lengthNm: 10, weight: 3, dashArray: '10 5', radius: 6 },
];
/**
 * For zoom levels above the last one in `STYLES`.
 */
const NEAREST_STYLE = { lengthNm: 5, weight: 2, dashArray: '10 5', radius: 5 };
/**
 * Takes the first match, so `STYLES` must stay sorted by rising zoom. Zoom 8 gives lines of 15 NM,
 * zoom 10 falls through to 5 NM.
 */
const laylineStyleForZoom = (zoom: number) => STYLES.find((style) => zoom <= style.zoom) ?? NEAREST_STYLE;

/**
 * Tack and gybe together choose one of four looks, which the lines, their tooltips and the boat's
 * approach share.
 */
const lookOf = ({ tack, isGybe }: Layline): { colour: string; label: Text } => {
  if (tack === 'port')
    return isGybe ? { colour: '#f97316', label: texts.portGybe } : { colour: '#ef4444', label: texts.port };
  return isGybe ? { colour: '#38bdf8', label: texts.stbdGybe } : { colour: '#22c55e', label: texts.stbd };
};

const RESULT_TEXTS = {
  upwind: texts.upwind,
  downwind: texts.downwind,
  fetched: texts.fetched,
  none: texts.none,
  calm: texts.calm,
};

/** The chart layer "Laylines": where to tack or gybe for each mark of the active route. */
export function LaylinesOverlay() {
  const t = useText();
  const zoom = useZoom();
  const place = usePlaceOnChart();
  const laylines = useLaylineMarks();
  const { marks, nextMark } = laylines;
  useLaylineState(laylines);

  // Compared as text, so that lines are redrawn only when a figure has changed: a redraw closes their tooltips.
  const marksText = JSON.stringify(marks);
  const drawMarks = useCallback(
    (group: LayerGroup) => {
      // Parsing the text keeps `marks` itself out of the dependencies. It also means that a mark
      // may hold only plain data that survives JSON.
      for (const mark of JSON.parse(marksText) as LaylineMark[]) drawMark(group, mark, zoom, place, t);
    },
    [marksText, zoom, place, t],
  );
  useLayerGroup(drawMarks);

  // Without a next mark this must still be text that can be parsed, and
  // `JSON.stringify(undefined)` returns none.
  const nextMarkText = JSON.stringify(nextMark ?? null);
  // Taken apart into numbers, so that a new boat object with the same values doesn't cause a
  // redraw.
  const { lat, lng, speed } = laylines.boat;
  const drawBoat = useCallback(
    (group: LayerGroup) => {
      const mark = JSON.parse(nextMarkText) as LaylineMark | null;
      const [port, starboard] = mark?.lines ?? [];
      // Both laylines are needed, since each approach is worked out with the other line as well.
      if (!mark || !port || !starboard) return;
      const boat = { lat, lng, speed };
      drawApproach(group, mark.position, port, starboard, boat, place, t);
      drawApproach(group, mark.position, starboard, port, boat, place, t);
    },
    [nextMarkText, lat, lng, speed, place, t],
  );
  useLayerGroup(drawBoat);
  return null;
}

/** Reports why marks have no laylines, or that the current is left out of them. */
function useLaylineState({
  hasRoute,
  marks,
  nextMark,
  missingCount,
  phase,
  retry,
}: ReturnType<typeof useLaylineMarks>) {
  const t = useText();
  const isWithoutCurrent = marks.some(({ lines, wind }) => lines.length > 0 && !wind.current);
  // A next mark without laylines matters more than a missing current, so it is named first.
  const reason =
    nextMark && nextMark.lines.length === 0
      ? t(texts.nextMark, { result: t(RESULT_TEXTS[nextMark.result]) })
      : isWithoutCurrent && t(texts.noCurrent);
  useReportState(
    useMemo((): AnswerState | null => {
      // The order decides what is reported: no route first, then the reason above once no mark is
      // missing, then loading, and failure last.
      if (!hasRoute) return { phase: 'nothing', reason: t(course.noRoute) };
      if (missingCount === 0) return reason ? { phase: 'nothing', reason } : null;
      return phase === 'loading'
        ? { phase }
        : { phase: 'failed', reason: t(texts.noWind, { count: missingCount }) };
    }, [hasRoute, missingCount, reason, phase, t]),
    retry,
  );
}

/**
 * VMC is left out when it is unknown, zero or negative.
 */
const laylineText = (line: Layline, t: TextLookup) =>
  `${t(lookOf(line).label)} · TWA ${Math.round(line.twa)}°` +
  (line.vmc !== null && line.vmc > 0 ? ` · VMC ${formatNumber(line.vmc, 1)} kts` : '');

/** Draws a mark with its wind, its current and the laylines, each in a cone for the uncertainty of the wind. */
function drawMark(group: LayerGroup, mark: LaylineMark, zoom: number, place: PlaceOnChart, t: TextLookup) {
  const { wind, source, result, lines } = mark;
  const { lengthNm, weight, dashArray, radius } = laylineStyleForZoom(zoom);
  const centre = place(mark.position);
  // The longitude is unwrapped towards the mark, so that a line across 180° doesn't run around the
  // whole chart.
  const pointAt = (bearing: number, nm = lengthNm): LatLng => {
    const [lat, lng] = destinationPointNm(centre.lat, centre.lng, bearing, nm);
    return { lat, lng: unwrapLongitude(lng, centre.lng) };
  };
  const area = (corners: LatLng[], fillColor: string, fillOpacity: number) =>
    polygon(corners, { stroke: false, fillColor, fillOpacity, interactive: false }).addTo(group);

  // A missing current counts as 0 kts here, so no line is drawn for it, while the text says that
  // it is missing.
  const { velocity = 0, direction = 0 } = wind.current ?? {};
  const currentText = wind.current
    ? `${t(weatherNames.current)}: ${formatNumber(velocity, 1)} kts / ${direction}°`
    : t(texts.noCurrent);
  // Empty when the mark has no laylines, and the figures then leave out TWA.
  const angles = lines.map((line) => `${Math.round(line.twa)}°`).join('/');
  // Shared by the tooltips of the laylines and of the mark. They are joined as HTML, which is why
  // the source is escaped.
  const figures = [
    `${angles && `TWA: ${angles} · `}TWS: ${wind.speedKn} kts`,
    `${t(texts.wind)}: ${wind.fromDeg}°`,
    currentText,
    escapeHtml(t(source)),
  ];

  const ends = lines.map(({ bearing }) => pointAt(bearing));
  // Shades the sector between the laylines.
  if (lines.length > 0) area([centre, ...ends], result === 'upwind' ? '#22c55e' : '#60a5fa', 0.06);
  for (const line of lines) {
    const { colour: color } = lookOf(line);
    // A layline bearing 45° gets a cone from 37° to 53°.
    const cone = [-LAYLINE_WIND_CONE_DEG, LAYLINE_WIND_CONE_DEG].map((turn) => pointAt(line.bearing + turn));
    area([centre, ...cone], color, 0.04);
    polyline([centre, pointAt(line.bearing)], {
      color,
      weight,
      opacity: 0.8,
      dashArray: line.isGybe ? '6 8' : dashArray,
    })
      .bindTooltip([laylineText(line, t), ...figures].join('<br>'), { sticky: true })
      .addTo(group);
  }
  // The length grows with the current: at 2 kts and a layline length of 10 NM it is 3 NM. Up to
  // 0.1 kts nothing is drawn.
  if (velocity > 0.1)
    polyline([centre, pointAt(direction, lengthNm * 0.15 * velocity)], { color: '#a78bfa', weight: 2.5 })
      .bindTooltip(currentText, { sticky: true })
      .addTo(group);
  // Runs from the side the wind comes from to the mark, at 0.4 of the layline length.
  polyline([pointAt(wind.fromDeg, 0.4 * lengthNm), centre], {
    color: '#94a3b8',
    weight: 1.5,
    interactive: false,
  }).addTo(group);
  // Added last, so that the mark lies on top of its lines.
  circleMarker(centre, { radius, color: '#fbbf24', fillOpacity: 0.8 })
    .bindTooltip([`<b>${t(texts.info)} (${t(RESULT_TEXTS[result])})</b>`, ...figures].join('<br>'))
    .addTo(group);
}

/** Draws how far the boat still has to sail to a layline, or that it has sailed past it. */
function drawApproach(
  group: LayerGroup,
  mark: LatLng,
  line: Layline,
  otherLine: Layline,
  boat: LatLng & { speed: number },
  place: PlaceOnChart,
  t: TextLookup,
) {
  const approach = approachTo(mark, line, otherLine, boat);
  if (!approach) return;
  const start = place(boat);
  // Brought to the same copy of the world as the boat, or the line between them could span the
  // chart.
  const foot = { lat: approach.foot.lat, lng: unwrapLongitude(approach.foot.lng, start.lng) };
  const { awayNm, hasOverstood } = approach;
  const { colour, label } = lookOf(line);
  if (hasOverstood) {
    // Up to 0.05 NM past the layline the boat counts as being on it, and nothing is drawn.
    if (awayNm <= 0.05) return;
    const text = `${t(texts.overshoot)}<br>${t(label)} +${formatNumber(awayNm, 2)} NM`;
    polyline([start, foot], { color: '#fbbf24', weight: 2, opacity: 0.9, dashArray: '4 4' })
      .bindTooltip(text, { sticky: true })
      .addTo(group);
    circleMarker(start, {
      radius: 6,
      color: '#fbbf24',
      dashArray: '3 3',
      fillOpacity: 0.3,
      interactive: false,
    }).addTo(group);
    return;
  }
  // 2 NM at 5 kts take 24 minutes. At zero speed the result is not usable, but the check of the
  // speed below returns before it is shown.
  const minutes = (awayNm / boat.speed) * 60;
  // No estimate for a boat that hardly moves, nor for less than 6 seconds or more than 10 hours.
  if (boat.speed <= 0.5 || minutes < 0.1 || minutes > 600) return;
  polyline([start, foot], {
    color: colour,
    weight: 1.5,
    opacity: 0.5,
    dashArray: '3 5',
    interactive: false,
  }).addTo(group);
  tooltip({
    permanent: true,
    direction: line.tack === 'port' ? 'left' : 'right',
    className: chartLabel.label,
  })
    .setLatLng(foot)
    .setContent(
      `<span style="color: ${colour}">${formatNumber(awayNm, 1)} NM · ${formatLaylineEta(minutes)}</span>`,
    )
    .addTo(group);
}
