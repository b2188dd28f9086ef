import { circleMarker, type LayerGroup, polygon, polyline, tooltip } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { destinationPointNm, initialBearingDeg, type LatLng, unwrapLongitude } from '../../common/sphere';
import { formatLaylineEta } from '../core/i18n/durations';
import { formatNumber } from '../core/i18n/format';
import { type Text, type TextLookup, useText } from '../core/i18n/texts';
import { weatherNames } from '../core/i18n/weatherNames';
import { useNow } from '../core/kit/useNow';
import chartLabel from '../core/map/chartLabel.module.css';
import { escapeHtml } from '../core/map/markup';
import { useZoom } from '../core/map/useChartView';
import { useLayerGroup } from '../core/map/useLayerGroup';
import type { AnswerState } from '../core/net/answer';
import { useReportState } from '../core/net/reportState';
import { positionNow, useBoat } from '../core/session/useBoat';
import { useShown } from '../core/session/useShown';
import { resolveCurrentAt } from '../ocean/currents/currentSources';
import { trueWind } from '../onboard/signalk/trueWind';
import { useInstruments } from '../onboard/signalk/useInstruments';
import { nextWaypointIndex } from '../planning/routes/nextWaypointIndex';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { activePolar, usePolarSelection } from '../routing/polar/usePolarSelection';
import { useBeyondFile, useJudgingOnHand, usePlaceForecasts } from '../weather/at/useWeatherAt';
import { weatherAt } from '../weather/at/weatherAt';
import { laylines as texts } from './courseTexts';
import { approachTo, type Layline, type MarkWind, type WayToMark, wayToMark } from './laylines';
import { course } from './texts';
import { usePlaceOnChart } from './usePlaceOnChart';

const LAYLINE_WIND_CONE_DEG = 8;
const WIND = ['wind'] as const;
const NO_PLACES: readonly LatLng[] = [];
/** The boat moves on and the wind shifts, but what is drawn should stay below the pointer. */
const REDRAW_MS = 5000;

const STYLES = [
  { zoom: 6, lengthNm: 40, weight: 5, dashArray: '14 8', radius: 8 },
  { zoom: 7, lengthNm: 25, weight: 4, dashArray: '12 7', radius: 7 },
  { zoom: 8, lengthNm: 15, weight: 3.5, dashArray: '12 6', radius: 6 },
  { zoom: 9, lengthNm: 10, weight: 3, dashArray: '10 5', radius: 6 },
];
const NEAREST_STYLE = { lengthNm: 5, weight: 2, dashArray: '10 5', radius: 5 };
const laylineStyleForZoom = (zoom: number) => STYLES.find((style) => zoom <= style.zoom) ?? NEAREST_STYLE;

const lookOf = ({ tack, isGybe }: Layline): { colour: string; label: Text } => {
  if (tack === 'port')
    return isGybe ? { colour: '#f97316', label: texts.portGybe } : { colour: '#ef4444', label: texts.port };
  return isGybe ? { colour: '#38bdf8', label: texts.stbdGybe } : { colour: '#22c55e', label: texts.stbd };
};

interface Mark extends WayToMark {
  at: LatLng;
  wind: MarkWind;
  source: Text;
}

const HOW = {
  upwind: texts.upwind,
  downwind: texts.downwind,
  fetched: texts.fetched,
  none: texts.none,
  calm: texts.calm,
};

/** Where to tack or gybe for each mark of the active route, in the wind of that mark. */
export function LaylinesOverlay() {
  const t = useText();
  const waypoints = useUserRoutes(activeRoute)?.waypoints;
  const polar = usePolarSelection(activePolar);
  const now = useNow(REDRAW_MS);
  const zoom = useZoom();
  const place = usePlaceOnChart();
  const at = useShown((s) => s.at);
  const onHand = useJudgingOnHand();
  const boat = useBoat.getState();
  const position = positionNow(boat, Date.now());
  const measured = trueWind(useInstruments.getState().data, Date.now());
  const places = useMemo(() => (waypoints ?? []).map(({ lat, lng }) => ({ lat, lng })), [waypoints]);
  const { phase, retry } = usePlaceForecasts(useBeyondFile(measured ? NO_PLACES : places, at, WIND));
  const next = position ? places[nextWaypointIndex(places, position)] : undefined;

  // A route's first mark is where it begins, unless the boat is still on its way there.
  const ahead = places.filter((mark, i) => i > 0 || mark === next || places.length === 1);
  const marks = ahead.flatMap((mark): Mark[] => {
    const timeMs = measured ? now : at;
    const here = weatherAt(onHand, mark, timeMs);
    const wind =
      measured ?? (here.wind && { speedKn: here.wind.value.speed, fromDeg: here.wind.value.direction });
    if (!wind) return [];
    // To the next mark the boat sails through the water that it is in. Without a polar nobody knows how far that sets it.
    const current = polar && resolveCurrentAt(onHand, mark === next && position ? position : mark, timeMs);
    const known: MarkWind = {
      speedKn: Math.round(wind.speedKn),
      fromDeg: Math.round(wind.fromDeg),
      current: current && {
        velocity: Math.round(current.velocity * 10) / 10,
        direction: Math.round(current.direction),
      },
    };
    const from = places[places.indexOf(mark) - 1] ?? position;
    const leg = from
      ? Math.round(initialBearingDeg(from.lat, from.lng, mark.lat, mark.lng))
      : known.fromDeg + 180;
    const source = measured
      ? texts.sourceBoat
      : here.wind?.source === 'file'
        ? texts.sourceFile
        : texts.sourceForecast;
    return [{ at: mark, wind: known, source, ...wayToMark(polar, leg, known) }];
  });
  // Redrawn only when something of it has changed.
  const known = JSON.stringify(marks);
  const drawLines = useCallback(
    (group: LayerGroup) => {
      for (const mark of JSON.parse(known) as Mark[]) drawMark(group, mark, zoom, place, t);
    },
    [known, zoom, place, t],
  );
  useLayerGroup(drawLines);

  const approached = JSON.stringify(
    position && next ? (marks.find((mark) => mark.at === next) ?? null) : null,
  );
  const [lat, lng, speed] = [position?.lat ?? 0, position?.lng ?? 0, boat.speed ?? 0];
  const drawBoat = useCallback(
    (group: LayerGroup) => {
      const mark = JSON.parse(approached) as Mark | null;
      const [port, starboard] = mark?.lines ?? [];
      if (!mark || !port || !starboard) return;
      drawApproach(group, mark.at, port, starboard, { lat, lng, speed }, place, t);
      drawApproach(group, mark.at, starboard, port, { lat, lng, speed }, place, t);
    },
    [approached, lat, lng, speed, place, t],
  );
  useLayerGroup(drawBoat);

  const missing = ahead.length - marks.length;
  const nextMark = marks.find((mark) => mark.at === next);
  const remark =
    nextMark && nextMark.lines.length === 0
      ? texts.nextMark
      : marks.some(({ lines, wind }) => lines.length > 0 && !wind.current)
        ? texts.noCurrent
        : null;
  const reason = remark && t(remark, { how: nextMark ? t(HOW[nextMark.how]) : '' });
  useReportState(
    useMemo((): AnswerState | null => {
      if (places.length === 0) return { phase: 'nothing', reason: t(course.noRoute) };
      if (missing === 0) return reason ? { phase: 'nothing', reason } : null;
      return phase === 'loading'
        ? { phase }
        : { phase: 'failed', reason: t(texts.noWind, { count: missing }) };
    }, [places, missing, reason, phase, t]),
    retry,
  );
  return null;
}

const tipOf = (line: Layline, t: TextLookup) =>
  `${t(lookOf(line).label)} · TWA ${Math.round(line.twa)}°` +
  (line.vmc !== null && line.vmc > 0 ? ` · VMC ${formatNumber(line.vmc, 1)} kts` : '');

function drawMark(
  group: LayerGroup,
  { at, wind, source, how, lines }: Mark,
  zoom: number,
  place: (at: LatLng) => LatLng,
  t: TextLookup,
) {
  const { lengthNm, weight, dashArray, radius } = laylineStyleForZoom(zoom);
  const mark = place(at);
  const off = (bearing: number, nm = lengthNm): LatLng => {
    const [lat, lng] = destinationPointNm(mark.lat, mark.lng, bearing, nm);
    return { lat, lng: unwrapLongitude(lng, mark.lng) };
  };
  const area = (corners: LatLng[], fillColor: string, fillOpacity: number) =>
    polygon(corners, { stroke: false, fillColor, fillOpacity, interactive: false }).addTo(group);
  const ends = lines.map(({ bearing }) => off(bearing));
  if (lines.length > 0) area([mark, ...ends], how === 'upwind' ? '#22c55e' : '#60a5fa', 0.06);
  const { velocity = 0, direction = 0 } = wind.current ?? {};
  const current = wind.current
    ? `${t(weatherNames.current)}: ${formatNumber(velocity, 1)} kts / ${direction}°`
    : t(texts.noCurrent);
  const twa = lines.map((line) => `${Math.round(line.twa)}°`).join('/');
  const words = [
    `<b>${t(texts.info)} (${t(HOW[how])})</b>`,
    `${twa && `TWA: ${twa} · `}TWS: ${wind.speedKn} kts`,
    `${t(texts.wind)}: ${wind.fromDeg}°`,
    current,
    escapeHtml(t(source)),
  ];
  for (const line of lines) {
    const { colour: color } = lookOf(line);
    const cone = [-LAYLINE_WIND_CONE_DEG, LAYLINE_WIND_CONE_DEG].map((turn) => off(line.bearing + turn));
    area([mark, ...cone], color, 0.04);
    polyline([mark, off(line.bearing)], {
      color,
      weight,
      opacity: 0.8,
      dashArray: line.isGybe ? '6 8' : dashArray,
    })
      .bindTooltip([tipOf(line, t), ...words.slice(1)].join('<br>'), { sticky: true })
      .addTo(group);
  }
  if (velocity > 0.1)
    polyline([mark, off(direction, lengthNm * 0.15 * velocity)], {
      color: '#a78bfa',
      weight: 2.5,
    })
      .bindTooltip(current, { sticky: true })
      .addTo(group);
  polyline([off(wind.fromDeg, 0.4 * lengthNm), mark], {
    color: '#94a3b8',
    weight: 1.5,
    interactive: false,
  }).addTo(group);
  circleMarker(mark, { radius, color: '#fbbf24', fillOpacity: 0.8 })
    .bindTooltip(words.join('<br>'))
    .addTo(group);
}

/** How far the boat still sails to the line, or that it has gone past it. */
function drawApproach(
  group: LayerGroup,
  at: LatLng,
  line: Layline,
  other: Layline,
  boat: LatLng & { speed: number },
  place: (at: LatLng) => LatLng,
  t: TextLookup,
) {
  const approach = approachTo(at, line, other, boat);
  if (!approach) return;
  const here = place(boat);
  const foot = { lat: approach.foot.lat, lng: unwrapLongitude(approach.foot.lng, here.lng) };
  const { awayNm, hasOverstood } = approach;
  const { colour, label } = lookOf(line);
  if (hasOverstood) {
    if (awayNm <= 0.05) return;
    const words = `${t(texts.overshoot)}<br>${t(label)} +${formatNumber(awayNm, 2)} NM`;
    polyline([here, foot], { color: '#fbbf24', weight: 2, opacity: 0.9, dashArray: '4 4' })
      .bindTooltip(words, { sticky: true })
      .addTo(group);
    circleMarker(here, {
      radius: 6,
      color: '#fbbf24',
      dashArray: '3 3',
      fillOpacity: 0.3,
      interactive: false,
    }).addTo(group);
    return;
  }
  const minutes = (awayNm / boat.speed) * 60;
  if (boat.speed <= 0.5 || minutes < 0.1 || minutes > 600) return;
  polyline([here, foot], {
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
