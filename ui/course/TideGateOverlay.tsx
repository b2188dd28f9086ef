/*
 * Fetches the tide gates for the waypoints of the active route and draws each one as a ring with
 * an arrow on a Leaflet layer. The answer to the fetch is kept in state; `gates` joins each entry
 * to the prediction nearest to the shown time, so a change of time within the same day redraws
 * without a new fetch. The report state uses the same list to count the waypoints that have
 * nothing to draw. The component renders no markup of its own, and ring, arrow and tooltip all
 * take their colour from `gateClass`.
 */
import { circleMarker, type LayerGroup, polyline } from 'leaflet';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { RAD } from '../../common/angles';
import type { LatLng } from '../../common/sphere';
import { asyncEffect } from '../core/asyncEffect';
import { formatNumber } from '../core/i18n/format';
import { type ContentLanguage, useContentLanguage } from '../core/i18n/language';
import { type TextLookup, useText } from '../core/i18n/texts';
import { clockText, dayAndClockText } from '../core/i18n/times';
import { weatherNames } from '../core/i18n/weatherNames';
import { escapeHtml } from '../core/map/markup';
import { useLayerGroup } from '../core/map/useLayerGroup';
import { type Answer, type AnswerState, LOADING } from '../core/net/answer';
import { useReportState } from '../core/net/reportState';
import { nearestPrediction, type StreamPrediction } from '../ocean/streams/tidalStation';
import { useTideTime } from '../ocean/tides/useTideHeights';
import { activePassage, useUserRoutes } from '../planning/routes/useUserRoutes';
import { tideGate } from './courseTexts';
import { course } from './texts';
import { dayOf, fetchTideGates, gateClass, type TideGateEntry } from './tideGates';
import { type PlaceOnChart, usePlaceOnChart } from './usePlaceOnChart';

const TIDE_GATE_MARKER_RADIUS = 18;
const PREDICTIONS_SHOWN = 8;
const NONE: readonly TideGateEntry[] = [];

/** A tide gate with its stream at the time that the chart shows. */
type ShownGate = TideGateEntry & { stream: StreamPrediction };

/** The chart layer "Tide Gates": whether the stream at each waypoint of the active route helps or hinders the boat. */
export function TideGateOverlay() {
  const t = useText();
  const waypoints = useUserRoutes(activePassage)?.waypoints;
  const language = useContentLanguage();
  const shownTime = useTideTime();
  const dayMs = dayOf(shownTime);
  const place = usePlaceOnChart();
  const [answer, setAnswer] = useState<Answer<TideGateEntry[]>>(LOADING);
  const [retries, setRetries] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each retry fetches again
  useEffect(() => {
    // Without a route nothing is fetched and the last answer stays in state. That is why `gates`
    // and the report state check `waypoints` before they look at the answer.
    if (!waypoints) return;
    // Drops the gates of the previous route or day at once, so that they aren't shown while the
    // new ones are on their way.
    setAnswer(LOADING);
    return asyncEffect(async (signal) => {
      const gates = await fetchTideGates(waypoints, dayMs, signal);
      // The route or the day may have changed during the fetch. A late answer must not replace the
      // newer one.
      if (!signal.aborted) setAnswer(gates);
    });
  }, [waypoints, dayMs, retries]);
  const retry = useCallback(() => setRetries((count) => count + 1), []);
  const gates = useMemo(
    () =>
      (waypoints && answer.phase === 'ready' ? answer.value : NONE).flatMap((gate): ShownGate[] => {
        // An entry without a usable prediction becomes an empty list, which `flatMap` drops. Its
        // waypoint then counts as missing below.
        const stream = nearestPrediction(gate, shownTime);
        return stream ? [{ ...gate, stream }] : [];
      }),
    [waypoints, answer, shownTime],
  );
  // With 5 waypoints and 3 gates to draw this is 2. The subtraction relies on at most one gate for
  // each waypoint, and the number means something only once the answer is ready.
  const missingCount = (waypoints?.length ?? 0) - gates.length;
  useReportState(
    useMemo((): AnswerState => {
      // The order of these cases matters: without a route the answer may still be that of an
      // earlier one. An answer that isn't ready passes through as it is. A ready answer with gaps
      // is reported as "nothing" with the count, although the gates that were found are still
      // drawn.
      if (!waypoints) return { phase: 'nothing', reason: t(course.noRoute) };
      if (answer.phase === 'nothing') return { phase: 'nothing', reason: t(tideGate.none) };
      if (answer.phase !== 'ready' || missingCount === 0) return answer;
      return { phase: 'nothing', reason: t(tideGate.partly, { count: missingCount }) };
    }, [waypoints, answer, missingCount, t]),
    retry,
  );
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const gate of gates) {
        // The tooltip is passed as a function, which Leaflet calls when the tooltip opens, so the
        // list of predictions isn't built for gates that nobody points at.
        drawGate(group, gate, place, () => gateTooltip(gate, shownTime, t, language));
      }
    },
    [gates, shownTime, place, t, language],
  );
  useLayerGroup(draw);
  return null;
}

/** Draws a ring in the colour of the stream's effect, and an arrow in its direction, longer for a faster stream. */
function drawGate(group: LayerGroup, gate: ShownGate, place: PlaceOnChart, tooltip: () => string) {
  const { stream } = gate;
  const { colour: color, label } = gateClass(stream, gate.routeBearing);
  const centre = place(gate.waypoint);
  const look = { color, weight: 3, opacity: 0.8, fillOpacity: 0.15 };
  const dashArray = label === tideGate.adverse ? '6 6' : undefined; // for colour-blind sailors
  // The radius of a `circleMarker` is in pixels, so the ring keeps its size at every zoom, while
  // the arrow below is measured in degrees and grows with the chart.
  circleMarker(centre, { radius: TIDE_GATE_MARKER_RADIUS, dashArray, ...look })
    .bindTooltip(tooltip, { direction: 'top', offset: [0, -20] })
    .addTo(group);

  // A stream of 2 knots gives 0.01° of latitude, or 0.6 NM. From 4 knots upwards the arrow stays
  // at 0.02°, so that a strong stream doesn't cover the chart.
  const lengthDeg = Math.min(stream.speed * 0.005, 0.02);
  // Treats the earth as flat, which is close enough over such short lengths. A degree of longitude
  // shrinks with the cosine of the latitude, so the step east is divided by it: at 60° N it
  // doubles. Without this the arrow would point in a wrong direction away from the equator.
  const offset = ({ lat, lng }: LatLng, direction: number, distanceDeg: number): LatLng => {
    const angle = direction * RAD;
    return {
      lat: lat + distanceDeg * Math.cos(angle),
      lng: lng + (distanceDeg * Math.sin(angle)) / Math.cos(lat * RAD),
    };
  };
  const tip = offset(centre, stream.direction, lengthDeg);
  // Adding 180 turns back from the tip along the shaft, and 28.6° to each side opens the head. For
  // a stream towards 90° the barbs run towards 241.4° and 298.6°.
  const barb = (side: -1 | 1) => offset(tip, stream.direction + 180 + side * 28.6, 0.3 * lengthDeg);
  polyline(
    [
      [centre, tip],
      [barb(-1), tip, barb(1)],
    ],
    { color, weight: 2.5, interactive: false },
  ).addTo(group);
}

/** The stream at the time that the chart shows, and at the next predictions. */
function gateTooltip(gate: ShownGate, timeMs: number, t: TextLookup, language: ContentLanguage): string {
  const { stream } = gate;
  // The text goes into the markup as it stands, so a caller has to escape names from data first,
  // as is done with the station's name below.
  const coloured = (colour: string, text: string) =>
    `<span class="scaled" style="--scale: ${colour}">${text}</span>`;
  const { label, colour } = gateClass(stream, gate.routeBearing);
  const speedText = (knots: number) => `${formatNumber(knots, 1)} kts`;
  // Takes the first eight in list order, which are the next eight only if the predictions are
  // sorted by time. The stream in the heading may be older than all of them: at 12:00, with
  // predictions for 11:50 and 12:50, the heading shows 11:50 and the list starts at 12:50.
  const upcoming = gate.predictions.filter(({ time }) => time >= timeMs).slice(0, PREDICTIONS_SHOWN);
  return [
    `<b>${coloured(colour, t(label))}</b>`,
    dayAndClockText(timeMs, language),
    `${escapeHtml(gate.station.name)} · ${formatNumber(gate.awayNm, 1)} NM`,
    `${t(tideGate.route)}: ${Math.round(gate.routeBearing)}° · ${t(weatherNames.current)}: ${Math.round(stream.direction)}° @ ${speedText(stream.speed)}`,
    ...upcoming.map(({ time, speed, direction }) => {
      // Each prediction is classed by its own stream against the same route bearing, so the
      // colours of the list show when the effect changes.
      const effect = gateClass({ time, speed, direction }, gate.routeBearing);
      const figures = `${speedText(speed)} ${Math.round(direction)}°`;
      return coloured(effect.colour, `● ${clockText(time)} — ${figures} · ${t(effect.label)}`);
    }),
  ].join('<br>');
}
