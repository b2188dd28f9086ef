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
import type { Answer, AnswerState } from '../core/net/answer';
import { useReportState } from '../core/net/reportState';
import { nearestPrediction, type StreamPrediction } from '../ocean/streams/tidalStation';
import { useTideTime } from '../ocean/tides/useTideHeights';
import { activePassage, useUserRoutes } from '../planning/routes/useUserRoutes';
import { tideGate } from './courseTexts';
import { course } from './texts';
import { dayOf, fetchTideGates, gateClass, type TideGateEntry } from './tideGates';
import { usePlaceOnChart } from './usePlaceOnChart';

const TIDE_GATE_MARKER_RADIUS = 18;
const PREDICTIONS_SHOWN = 8;
const LOADING = { phase: 'loading' } as const;
const NONE: readonly TideGateEntry[] = [];

/** With what the water does there at the moment shown. */
type ShownGate = TideGateEntry & { stream: StreamPrediction };

/** Whether the stream at each mark of the active route helps the boat at the time of the chart. */
export function TideGateOverlay() {
  const t = useText();
  const waypoints = useUserRoutes(activePassage)?.waypoints;
  const language = useContentLanguage();
  const at = useTideTime();
  const dayMs = dayOf(at);
  const place = usePlaceOnChart();
  const [answer, setAnswer] = useState<Answer<TideGateEntry[]>>(LOADING);
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another round asks again
  useEffect(() => {
    if (!waypoints) return;
    setAnswer(LOADING);
    return asyncEffect(async (signal) => {
      const gates = await fetchTideGates(waypoints, dayMs, signal);
      if (!signal.aborted) setAnswer(gates);
    });
  }, [waypoints, dayMs, round]);
  const retry = useCallback(() => setRound((count) => count + 1), []);
  const gates = useMemo(
    () =>
      (waypoints && answer.phase === 'ready' ? answer.value : NONE).flatMap((gate): ShownGate[] => {
        const stream = nearestPrediction(gate, at);
        return stream ? [{ ...gate, stream }] : [];
      }),
    [waypoints, answer, at],
  );
  const count = (waypoints?.length ?? 0) - gates.length;
  useReportState(
    useMemo((): AnswerState => {
      if (!waypoints) return { phase: 'nothing', reason: t(course.noRoute) };
      if (answer.phase === 'nothing') return { phase: 'nothing', reason: t(tideGate.none) };
      if (answer.phase !== 'ready' || count === 0) return answer;
      return { phase: 'nothing', reason: t(tideGate.partly, { count }) };
    }, [waypoints, answer, count, t]),
    retry,
  );
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const gate of gates) {
        drawGate(group, gate, place, () => gateTooltip(gate, at, t, language));
      }
    },
    [gates, at, place, t, language],
  );
  useLayerGroup(draw);
  return null;
}

function drawGate(group: LayerGroup, gate: ShownGate, place: (at: LatLng) => LatLng, tell: () => string) {
  const { stream } = gate;
  const { colour: color, label } = gateClass(stream, gate.routeBearing);
  const mark = place(gate.waypoint);
  const look = { color, weight: 3, opacity: 0.8, fillOpacity: 0.15 };
  const dashArray = label === tideGate.adverse ? '6 6' : undefined; // red and green look alike to some
  circleMarker(mark, { radius: TIDE_GATE_MARKER_RADIUS, dashArray, ...look })
    .bindTooltip(tell, { direction: 'top', offset: [0, -20] })
    .addTo(group);

  const length = Math.min(stream.speed * 0.005, 0.02);
  const off = ({ lat, lng }: LatLng, degrees: number, reach: number): LatLng => {
    const angle = degrees * RAD;
    return {
      lat: lat + reach * Math.cos(angle),
      lng: lng + (reach * Math.sin(angle)) / Math.cos(lat * RAD),
    };
  };
  const tip = off(mark, stream.direction, length);
  const barb = (side: number) => off(tip, stream.direction + 180 + side * 28.6, 0.3 * length);
  polyline(
    [
      [mark, tip],
      [barb(-1), tip, barb(1)],
    ],
    { color, weight: 2.5, interactive: false },
  ).addTo(group);
}

function gateTooltip(gate: ShownGate, at: number, t: TextLookup, language: ContentLanguage): string {
  const { stream } = gate;
  const coloured = (colour: string, text: string) =>
    `<span class="scaled" style="--scale: ${colour}">${text}</span>`;
  const { label, colour } = gateClass(stream, gate.routeBearing);
  const speed = (knots: number) => `${formatNumber(knots, 1)} kts`;
  const coming = gate.predictions.filter(({ time }) => time >= at).slice(0, PREDICTIONS_SHOWN);
  return [
    `<b>${coloured(colour, t(label))}</b>`,
    dayAndClockText(at, language),
    `${escapeHtml(gate.station.name)} · ${formatNumber(gate.awayNm, 1)} NM`,
    `${t(tideGate.route)}: ${Math.round(gate.routeBearing)}° · ${t(weatherNames.current)}: ${Math.round(stream.direction)}° @ ${speed(stream.speed)}`,
    ...coming.map((one) => {
      const does = gateClass(one, gate.routeBearing);
      const figures = `${speed(one.speed)} ${Math.round(one.direction)}°`;
      return coloured(does.colour, `● ${clockText(one.time)} — ${figures} · ${t(does.label)}`);
    }),
  ].join('<br>');
}
