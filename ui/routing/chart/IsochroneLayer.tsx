/*
 * Turns the last isochrone result into Leaflet lines and markers. `IsochroneLayer` passes the
 * route through `pointsOnBoard` with the weather at hand and publishes the passage's bounding box
 * to `useForecastOnChart`. `RoutedPassage` then draws within one callback around a single
 * `LabelRoom`: the helpers ask it for space before they add a label and mostly give way when there
 * is none, so the order of the calls decides what remains on a crowded chart. The boat has a layer
 * group of its own, which follows the chart's time.
 */
import { divIcon, type LayerGroup, type Map as LeafletMap, latLngBounds, marker, polyline } from 'leaflet';
import { memo, useCallback, useDeferredValue, useEffect, useMemo } from 'react';
import { RAD } from '../../../common/angles';
import { boxAround, chartLine, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { formatEtaHours } from '../../core/i18n/durations';
import { formatNumber, formatWithUnit } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, type TextLookup, useText } from '../../core/i18n/texts';
import { UNKNOWN } from '../../core/kit/Figures';
import { LETS_MENU_THROUGH } from '../../core/map/ChartMenu';
import type { Rectangle } from '../../core/map/canvas/chartText';
import { boxesAlong } from '../../core/map/canvas/paintLines';
import { casedLine } from '../../core/map/casedLine';
import { escapeHtml } from '../../core/map/markup';
import { writeAmongOthers } from '../../core/map/places/sharedChart';
import { useSharedLayer, visibleFrame } from '../../core/map/places/useSharedLayer';
import { useCentreLongitude, useZoom } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useForecastOnChart } from '../../core/session/useForecastOnChart';
import { useShownTime } from '../../core/session/useShown';
import { useSafeLegs } from '../../planning/passage/useSafeLegs';
import { legDistances, MIN_LABELLED_LEG_PX } from '../../planning/routes/legDistances';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useLoadedWeatherForWarnings } from '../../weather/at/useWeatherAt';
import { type IsochroneResult, type RoutedRoute, type RoutePoint, trackOf } from '../isochroneResult';
import styles from '../routing.module.css';
import { isochrone as texts } from '../texts';
import { isFirstPassage, useIsochroneRouting } from '../useIsochroneRouting';
import { liesStill } from '../waits';
import {
  boatOnRoute,
  type DayOnRoute,
  dailyFronts,
  dayName,
  daysOnRoute,
  FAIR_COMFORT,
  formatWaypointTime,
  frontLines,
  isoPointColor,
  stretchesOn,
  VARIANT_COLOURS,
  type WindArrow,
  windArrows,
} from './isochroneDrawing';
import {
  atEnd,
  BELOW,
  chartLabel,
  chartProjection,
  drawWaits,
  type LabelRoom,
  labelRoom,
  reserveWaits,
  type ToChart,
} from './isochroneMarks';
import { pointsOnBoard } from './pointsOnBoard';
import { ShownLeg } from './ShownLeg';

const DIRECT_COLOUR = '#94a3b8';
const CURSOR_COLOUR = '#fbbf24';
const DAY_COLOUR = '#e4ecf6';
/**
 * One shared array: a new empty one at each render would change the dependencies of `draw` and
 * redraw the passage.
 */
const NO_WAYPOINTS: readonly LatLng[] = [];
/** Line style of the direct route, and of route variants that aren't selected. */
const OTHER_WAY = { weight: 2, interactive: false };

/** A passage that is smaller on the chart gets no labels: they would hide it. */
const LEGIBLE_PX = 60;
/** Size of a waypoint's mark. */
const STOP_PX = 24;
/** Size of a wind arrow with its number. */
const ARROW_PX = 30;
/** Anchor of a label that is placed above its position. */
const ABOVE: [number, number] = [-16, 24];
/** Smallest distance between two wind arrows. */
const ARROW_EVERY_PX = 40;
/** Distance of a wind arrow from the route. */
const BESIDE_PX = 24;

/** Draws the routed passage, and the boat on it at the chart's time. */
export function IsochroneLayer() {
  const result = useIsochroneRouting((s) => s.lastResult);
  const onHand = useDeferredValue(useLoadedWeatherForWarnings()); // forecasts arrive in bursts
  // Only the optimised route is replaced; isochrones, stops and variants stay those of the result.
  // The memo keeps the object's identity between renders, without which `memo` on `RoutedPassage`
  // would have no effect.
  const inNewWeather = useMemo(
    () => result && { ...result, optimizedRoute: pointsOnBoard(result.optimizedRoute, onHand) },
    [result, onHand],
  );
  // The box spans the nodes of the isochrones as well as the route, so it covers the water that
  // was searched. The cleanup withdraws it when the result changes or the layer goes.
  useEffect(() => {
    const fronts = result?.isochrones.flatMap(({ nodes }) => nodes) ?? [];
    const passage = result && boxAround([...fronts, ...result.optimizedRoute.points]);
    useForecastOnChart.setState({ passage });
    return () => useForecastOnChart.setState({ passage: null });
  }, [result]);
  return (
    result &&
    inNewWeather && (
      <>
        <RoutedPassage result={inNewWeather} />
        <ShownLeg result={result} />
        <BoatAtShownTime result={result} />
      </>
    )
  );
}

/** Offset in pixels from a point of the route to the centre of its wind arrow. */
function pixelsBeside({ besideDeg }: WindArrow): [number, number] {
  // The angle runs clockwise from the top of the chart, and y grows downwards, hence the minus. 0
  // degrees gives [0, -24], above the point; 90 gives [24, 0], to its right.
  const angleRad = besideDeg * RAD;
  return [BESIDE_PX * Math.sin(angleRad), -BESIDE_PX * Math.cos(angleRad)];
}

/**
 * Draws the optimised route with labels, wind arrows and isochrones, the direct way, and on request the route variants.
 * Labels reserve their space in the order of their importance.
 */
const RoutedPassage = memo(({ result }: { result: IsochroneResult }) => {
  const showsAllRoutes = useIsochroneRouting((s) => s.showsAllRoutes);
  const eta = useIsochroneRouting(isFirstPassage) ? texts.etaSoFar : texts.chartEta;
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints) ?? NO_WAYPOINTS;
  const safeLegs = useSafeLegs((s) => s.safeLegs);
  const t = useText();
  const language = useContentLanguage();
  const zoom = useZoom();
  const centreLng = useCentreLongitude();
  const layer = useSharedLayer('route');
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      const toChart = chartProjection(result, centreLng);
      const name = (timeMs: number) => dayName(timeMs, language);
      const { directRoute, optimizedRoute } = result;
      const frame = visibleFrame(map);
      const lines = boxesAlong(frame, optimizedRoute.points);
      // Hands the boxes of this layer's labels to the chart that it shares with other layers,
      // counted from the frame's corner. Both ways out of `draw` call it, with an empty list when
      // the passage is too small for labels.
      const share = (boxes: readonly Rectangle[]) =>
        writeAmongOthers(
          map,
          layer,
          frame,
          [],
          (shared) => {
            for (const { left, top, ...size } of boxes)
              shared.take({ left: left - frame.left, top: top - frame.top, ...size });
          },
          lines,
        );
      const bounds = latLngBounds(optimizedRoute.points.map(toChart));
      // The diagonal of the route's box in pixels at the current zoom. A box of 30 by 40 pixels
      // has 50, which is below `LEGIBLE_PX`, so only the line is drawn.
      const extent = map.project(bounds.getNorthWest()).distanceTo(map.project(bounds.getSouthEast()));
      if (extent < LEGIBLE_PX) {
        drawRoute(group, optimizedRoute, toChart);
        share([]);
        return;
      }
      const room = labelRoom(map);
      const arrivals = arrivalTexts(result, waypoints, eta, t);
      for (const { position, text, colour, anchor } of arrivalLabels(result, arrivals, toChart, room)) {
        const icon = chartLabel(colour, text, anchor);
        marker(position, { icon, interactive: false, zIndexOffset: 1000 }).addTo(group);
      }
      // The waits are drawn further down, by `drawWaits`, but their space is taken here, before
      // day names and arrows can fill it.
      reserveWaits(optimizedRoute, toChart, room, t);
      const start = optimizedRoute.points[0]?.time ?? 0;
      // Another layer writes each leg's length on the route that the sailor has drawn. The labels drawn next must not cover it.
      for (const { from, to, text, ...middle } of legDistances(waypoints, safeLegs))
        if (room.distancePx(toChart(from), toChart(to)) >= MIN_LABELLED_LEG_PX)
          room.keepFree(toChart(middle), text);
      for (const day of daysOnRoute(optimizedRoute.points)) {
        const side = room.reserveSide(toChart(day), name(day.time));
        if (!side) continue;
        marker(toChart(day), { icon: chartLabel(DAY_COLOUR, name(day.time), side) })
          .bindTooltip(dayTooltip(day, start, t))
          .addTo(group);
      }
      // Marks keep their size up to zoom 7 and then grow by 12% of it per level: 1.36 at zoom 10.
      const scale = 1 + Math.max(0, zoom - 7) * 0.12;
      for (const arrow of arrowsOn(result, toChart, room, zoom)) drawArrow(group, arrow, toChart, scale, t);
      drawModes(group, optimizedRoute.points, toChart, room, t);
      drawWaits(group, optimizedRoute, toChart, t);
      drawFronts(group, result, toChart);
      const direct = { ...OTHER_WAY, color: DIRECT_COLOUR, opacity: 0.8, dashArray: '8 6' };
      polyline(chartLine(directRoute.points).map(toChart), direct).addTo(group);
      if (showsAllRoutes) drawVariants(group, result, toChart, room);
      // Added after the other lines, so that the chosen route lies on top where they overlap.
      drawRoute(group, optimizedRoute, toChart);
      share(room.ownBoxes);
    },
    [layer, result, eta, waypoints, safeLegs, showsAllRoutes, centreLng, zoom, t, language],
  );
  useLayerGroup(draw);
  return null;
});

/** Draws one isochrone for each day. */
function drawFronts(group: LayerGroup, { isochrones }: IsochroneResult, toChart: ToChart) {
  for (const line of dailyFronts(isochrones).flatMap(frontLines))
    polyline(line.map(toChart), { color: DIRECT_COLOUR, weight: 1, opacity: 0.5, interactive: false }).addTo(
      group,
    );
}

/** Draws the route variants that aren't selected. */
function drawVariants(group: LayerGroup, result: IsochroneResult, toChart: ToChart, room: LabelRoom) {
  const { paretoFront, selectedParetoIndex } = result;
  for (const [i, { route, timeHours }] of paretoFront.entries()) {
    // The selected variant is skipped, not removed from the list, so the others keep their number
    // and colour whichever one is selected.
    if (i === selectedParetoIndex || route.points.length < 2) continue;
    const color = VARIANT_COLOURS[i % VARIANT_COLOURS.length] as string;
    const look = { ...OTHER_WAY, color, opacity: 0.6, dashArray: '6 4' };
    polyline(chartLine(route.points).map(toChart), look).addTo(group);
    // The labels are placed at different parts of the routes, because the routes often run side by side.
    const part = (i + 1) / (paretoFront.length + 1);
    // With three variants of 40 points each, the names go to points 10, 20 and 30. `part` stays
    // below 1, so the index is within the route.
    const named = route.points[Math.floor(route.points.length * part)] as RoutePoint;
    const name = `#${i + 1} ${formatEtaHours(timeHours)}`;
    // A variant without room for its name still has its line, which was added above.
    if (!room.reserveLabel(toChart(named), name)) continue;
    const icon = chartLabel(color, name);
    marker(toChart(named), { icon, interactive: false }).addTo(group);
  }
}

/** The arrivals at each stop, which has the number of its mark on the route, and at the end, for which `eta` is the text. */
function arrivalTexts(
  { optimizedRoute: { points }, waypointIndices, isPartialRoute, stops }: IsochroneResult,
  waypoints: readonly LatLng[],
  eta: Text,
  t: TextLookup,
): string[] {
  return waypointIndices.slice(1).map((index, i, { length }) => {
    const time = formatWaypointTime((points[index] ?? points.at(-1))?.time ?? 0);
    if (i === length - 1) return t(isPartialRoute ? texts.partialEnd : eta, { time });
    const stop = stops?.[i + 1];
    // Finds the stop among the sailor's waypoints by its exact position, because the stops may
    // leave some out: if the first stop after the departure is the third waypoint, it is found at
    // 2 and labelled WP3. `at > i` passes over the departure, so a route that comes back to it
    // doesn't match the first waypoint.
    const waypoint = waypoints.findIndex(
      ({ lat, lng }, at) => at > i && lat === stop?.lat && lng === stop.lng,
    );
    return `WP${(waypoint < 0 ? i : waypoint) + 1} ${time}`;
  });
}

/** Labels for the `arrivalTexts`, at the stops and at the end. */
function arrivalLabels(
  { optimizedRoute: { points }, waypointIndices }: IsochroneResult,
  arrivals: readonly string[],
  toChart: ToChart,
  room: LabelRoom,
) {
  // The marks take their squares before any arrival is placed, so that the text of one stop can't
  // claim the place of another's mark.
  for (const index of waypointIndices) {
    const stop = points[index];
    if (stop) room.reserve(toChart(stop), [STOP_PX, STOP_PX], [STOP_PX / 2, STOP_PX / 2]);
  }
  return arrivals.flatMap((text, i) => {
    // The arrivals leave out the departure, so arrival `i` belongs to entry `i + 1` of the
    // indices.
    const index = waypointIndices[i + 1] ?? points.length;
    const point = points[index] ?? points.at(-1);
    if (!point) return [];
    const isLast = i === arrivals.length - 1;
    const anchor = isLast ? atEnd(text, toChart(points[index - 1] ?? point), toChart(point)) : BELOW;
    const hasRoom = room.reserveLabel(toChart(point), text, anchor);
    // An intermediate stop without room loses its label, but the arrival at the end is shown even
    // if it overlaps something.
    return hasRoom || isLast
      ? [{ position: toChart(point), text, colour: isLast ? '#34d399' : CURSOR_COLOUR, anchor }]
      : [];
  });
}

/** The wind arrows for which there is space on the chart. */
function arrowsOn(result: IsochroneResult, toChart: ToChart, room: LabelRoom, zoom: number): WindArrow[] {
  const { directRoute, optimizedRoute } = result;
  const cos = Math.cos((directRoute.points[0]?.lat ?? 0) * RAD);
  // The world is 60 × 360 = 21600 miles round at the equator and 256 × 2^zoom pixels wide; the
  // cosine shrinks this for the latitude, here that of the departure. At zoom 7 and 60 degrees a
  // pixel is about 0.33 miles, so arrows are about 13 miles apart.
  const milesPerPx = ((60 * 360) / (256 * 2 ** zoom)) * cos;
  return windArrows(trackOf(optimizedRoute), ARROW_EVERY_PX * milesPerPx).filter((arrow) => {
    const [x, y] = pixelsBeside(arrow);
    // Subtracting the offset from the anchor moves the square beside the route, where `drawArrow`
    // puts the icon by the same offset. The filter reserves as it goes, so an arrow earlier in the
    // list wins over a later one.
    return room.reserve(toChart(arrow), [ARROW_PX, ARROW_PX], [ARROW_PX / 2 - x, ARROW_PX / 2 - y]);
  });
}

/** Tooltip of a day label, with distance and mean speed since the departure. */
function dayTooltip({ time, sailedNm }: DayOnRoute, start: number, t: TextLookup): string {
  const hours = (time - start) / HOUR_MS;
  // The mean counts elapsed time, waits included: 60 miles in 24 hours give 2.5 knots, which adds
  // the `daySlow` line.
  const kn = sailedNm / hours;
  const lines = [
    `${formatWaypointTime(time)} · +${formatWithUnit(hours, 'h', 0)}`,
    t(texts.dayDistance, { nm: formatNumber(sailedNm, 1) }),
    t(texts.daySpeed, { kn: formatNumber(kn, 1) }),
    ...(kn < 3 ? [t(texts.daySlow)] : []),
  ];
  // Leaflet reads the tooltip as HTML. The lines are escaped before they are joined, so the breaks
  // survive.
  return lines.map(escapeHtml).join('<br>');
}

function drawRoute(group: LayerGroup, route: RoutedRoute, toChart: ToChart) {
  for (const { line, color, motoring } of stretchesOn(route)) {
    const look = { color, dashArray: motoring ? '6 4' : undefined, interactive: false };
    casedLine(chartLine(line).map(toChart), look).addTo(group);
  }
}

/** Labels where the engine is started or stopped. Stretches that are too short to be seen get none. */
function drawModes(
  group: LayerGroup,
  points: readonly RoutePoint[],
  toChart: ToChart,
  room: LabelRoom,
  t: TextLookup,
) {
  // Keeps the points from which the boat sails on. The last point begins no leg, and a wait must
  // not split a stretch: sail, wait, sail gets one label.
  const underWay = points.filter((point, i) => i < points.length - 1 && !liesStill(point, points[i + 1]));
  for (const [i, point] of underWay.entries()) {
    if (i > 0 && underWay[i - 1]?.motoring === point.motoring) continue;
    // The stretch ends at the next point with the other mode, or at the route's last point if the
    // mode doesn't change again.
    const end = underWay.slice(i).find(({ motoring }) => motoring !== point.motoring) ?? points.at(-1);
    if (end && room.distancePx(toChart(point), toChart(end)) < STOP_PX) continue;
    const text = t(point.motoring ? texts.modeMotor : texts.modeSail);
    if (!room.reserveLabel(toChart(point), text, ABOVE)) continue;
    const icon = chartLabel(point.motoring ? '#60a5fa' : '#34d399', text, ABOVE);
    marker(toChart(point), { icon, interactive: false }).addTo(group);
  }
}

/**
 * From 70 up is good, from `FAIR_COMFORT` to just below 70 is fair, and anything lower is poor.
 */
const comfortName = (comfort: number) =>
  comfort >= 70 ? texts.comfortGood : comfort >= FAIR_COMFORT ? texts.comfortFair : texts.comfortPoor;

function drawArrow(group: LayerGroup, arrow: WindArrow, toChart: ToChart, scale: number, t: TextLookup) {
  const { time, speed, direction, twa, comfort, waveHeight, motoring } = arrow;
  // A speed of 20 gives 14 + 8 = 22 pixels before scaling. From 45 up the size stays at 32, so
  // that storms don't cover the chart.
  const size = Math.round(Math.min(32, 14 + 0.4 * speed) * scale);
  const [x, y] = pixelsBeside(arrow);
  const color = isoPointColor(motoring, comfort);
  // The glyph points down at 0 degrees and left at 90: the way that a wind from the north or the
  // east blows.
  const glyph = `<span style="font-size:${size}px;transform:rotate(${direction.toFixed(0)}deg)">↓</span>`;
  const number = `<span style="font-size:${Math.round(11 * scale)}px">${speed.toFixed(0)}</span>`;
  // The 12 extra pixels of height are for the number, and half of them return in the anchor to
  // keep the icon centred on its offset.
  const icon = divIcon({
    className: `face ${styles.arrow} ${LETS_MENU_THROUGH}`,
    html: `<span class="scaled ${styles.arrow}" style="--scale:${color}">${glyph}${number}</span>`,
    iconSize: [size, size + 12],
    iconAnchor: [size / 2 - x, size / 2 + 6 - y],
  });
  // A wave height of 0 is shown as a height; only null or undefined counts as unknown.
  const lines = [
    formatWaypointTime(time),
    t(texts.windTooltip, { speed: speed.toFixed(0), direction: direction.toFixed(0) }),
    t(texts.twaTooltip, {
      twa: twa.toFixed(0),
      height: waveHeight == null ? `${UNKNOWN} ` : formatNumber(waveHeight, 1),
    }),
    comfort === null
      ? t(texts.seaUnknown)
      : t(texts.comfortTooltip, { score: comfort.toFixed(0), name: t(comfortName(comfort)) }),
    t(texts.arrowHint),
  ];
  marker(toChart(arrow), { icon }).bindTooltip(lines.map(escapeHtml).join('<br>')).addTo(group);
}

/**
 * The bow points up, so the heading can be used directly as the rotation. The path sets no fill of
 * its own and takes that of the element around it.
 */
const BOAT =
  '<svg viewBox="0 0 32 32" width="32" height="32"><path d="M16 3 24 27 16 22 8 27z" stroke="#0a1628" stroke-width="2"/></svg>';

/** Draws the boat at the chart's time, and the part of the route behind her. */
const BoatAtShownTime = memo(({ result }: { result: IsochroneResult }) => {
  // The time is read here and not in the parent, so moving it redraws the boat and her track but
  // none of the passage's labels.
  const currentTime = useShownTime();
  const language = useContentLanguage();
  const centreLng = useCentreLongitude();
  const draw = useCallback(
    (group: LayerGroup) => {
      if (currentTime === null) return;
      const { points } = result.optimizedRoute;
      const boat = boatOnRoute(points, currentTime);
      if (!boat) return;
      const toChart = chartProjection(result, centreLng);
      // Ends the track at the boat and not at the last point passed: with `index` 2 it runs
      // through points 0, 1 and 2 and then to her position.
      const sailed = [...points.slice(0, boat.index + 1), boat];
      const opacity = boat.isUnderWay ? 0.7 : 0.25;
      polyline(chartLine(sailed).map(toChart), {
        color: CURSOR_COLOUR,
        weight: 5,
        opacity,
        interactive: false,
      }).addTo(group);
      const fill = boat.isUnderWay ? CURSOR_COLOUR : DIRECT_COLOUR;
      // Without an anchor, Leaflet centres an icon of known size on its position, which is also
      // the point that the boat turns about.
      const icon = divIcon({
        className: '',
        html: `<div style="transform:rotate(${boat.headingDeg.toFixed(0)}deg);fill:${fill}">${BOAT}</div>`,
        iconSize: [32, 32],
      });
      const title = formatWaypointTime(boat.time, language);
      const look = {
        icon,
        title,
        interactive: false,
        zIndexOffset: 1000,
        opacity: boat.isUnderWay ? 1 : 0.5,
      };
      marker(toChart(boat), look).addTo(group);
    },
    [result, currentTime, centreLng, language],
  );
  useLayerGroup(draw);
  return null;
});
