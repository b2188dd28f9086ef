import { circleMarker, type LayerGroup, polyline } from 'leaflet';
import { useCallback, useEffect } from 'react';
import { type LatLng, unwrapPath } from '../../../common/sphere';
import { formatNumber } from '../../core/i18n/format';
import { PickTool } from '../../core/map/PickTool';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { usePlaceOnChart } from '../usePlaceOnChart';
import type { DrTrackPoint } from './projectDeadReckoning';
import {
  resetEstimate,
  startEstimateAt,
  useDestination,
  useEstimate,
  useEstimateChoices,
} from './useEstimate';

const DR_ESTIMATE_COLOR = '#22d3ee';
const DESTINATION_COLOUR = '#f59e0b';
const DARK = '#0f172a';

const isWholeHour = ({ hoursFromStart: hours }: DrTrackPoint) => Math.abs(hours - Math.round(hours)) < 0.01;

/** The chart layer "GRIB estimate": the track that the boat would sail from the point that the sailor clicks. */
export function EstimateLayer() {
  const destination = useDestination();
  const { result } = useEstimate();
  const isChase = useEstimateChoices((s) => s.mode === 'chase') && destination !== null;
  const place = usePlaceOnChart();
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the layer is switched on or off
  useEffect(() => {
    resetEstimate(destination !== null);
    return () => resetEstimate(false);
  }, []);
  const pick = useCallback((start: LatLng) => startEstimateAt(start, destination), [destination]);
  const draw = useCallback(
    (group: LayerGroup) => {
      const [first, ...rest] = result?.points ?? [];
      if (!first || !result) return;
      const chased = isChase && destination ? [destination] : [];
      const path = unwrapPath([place(first), ...rest, ...chased]).map(({ lat, lng }) => ({ lat, lng }));
      const track = path.slice(0, result.points.length);
      const last = track.at(-1);
      if (track.length > 1)
        polyline(track, {
          color: DR_ESTIMATE_COLOR,
          weight: 2.5,
          opacity: 0.9,
          dashArray: '2 5',
          interactive: false,
        }).addTo(group);
      for (const [i, position] of track.entries()) {
        const point = result.points[i];
        if (!point || (i > 0 && !isWholeHour(point))) continue;
        const look = {
          radius: i ? 3 : 5,
          color: DR_ESTIMATE_COLOR,
          weight: 2,
          fillColor: i ? DARK : DR_ESTIMATE_COLOR,
          fillOpacity: 1,
        };
        circleMarker(position, look).bindTooltip(pointText(point)).addTo(group);
      }
      const goal = path[result.points.length];
      if (!goal || !last) return;
      circleMarker(goal, {
        radius: 6,
        color: DESTINATION_COLOUR,
        weight: 2.5,
        fillColor: DARK,
        fillOpacity: 1,
        interactive: false,
      }).addTo(group);
      if (!result.arrived)
        polyline([last, goal], {
          color: DESTINATION_COLOUR,
          weight: 1,
          opacity: 0.5,
          dashArray: '3 6',
          interactive: false,
        }).addTo(group);
    },
    [result, isChase, destination, place],
  );
  useLayerGroup(draw);
  return <PickTool active onPick={pick} />;
}

const pointText = ({ hoursFromStart, boatSpeed, motoring, twa, tws }: DrTrackPoint) =>
  `+${Math.round(hoursFromStart)}h · ${formatNumber(boatSpeed, 1)}kn${motoring ? ' ⚙' : ''} · TWA ${Math.round(twa)}° · ${Math.round(tws)}kn`;
