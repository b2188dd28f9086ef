/*
 * Draws the estimated track on the chart and takes the sailor's click as its start. A click goes
 * through `startEstimateAt` into the shared store, `useEstimate` computes a track from it, and
 * `draw` puts that into a Leaflet layer group. Mounting and unmounting the layer both reset the
 * store, so a start point lasts no longer than the layer is shown.
 */
import { circleMarker, type LayerGroup, polyline } from 'leaflet';
import { useCallback, useEffect } from 'react';
import { type LatLng, unwrapPath } from '../../../common/sphere';
import { formatNumber, formatWithUnit } from '../../core/i18n/format';
import { PickTool } from '../../core/map/PickTool';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { type PlaceOnChart, usePlaceOnChart } from '../usePlaceOnChart';
import type { DrEstimate, DrTrackPoint } from './projectDeadReckoning';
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

/**
 * Points lie half an hour apart, so this keeps every second one: 1.5 is 0.5 away from 2 and fails,
 * 2 passes. The tolerance of 0.01 h is 36 seconds.
 */
const isWholeHour = ({ hoursFromStart: hours }: DrTrackPoint) => Math.abs(hours - Math.round(hours)) < 0.01;

/** The chart layer "GRIB estimate": the track that the boat would sail from the point that the sailor clicks. */
export function EstimateLayer() {
  const destination = useDestination();
  const { result } = useEstimate();
  const isChase = useEstimateChoices((s) => s.mode === 'chase') && destination !== null;
  const place = usePlaceOnChart();
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the layer is switched on or off
  useEffect(() => {
    // Runs on mount only. If it ran again whenever the destination changed, it would clear the
    // start point that the sailor has already set.
    resetEstimate(destination !== null);
    return () => resetEstimate(false);
  }, []);
  // Also stores the course from the start to the destination as the heading, so a later switch to
  // the fixed mode begins with that course.
  const pick = useCallback((start: LatLng) => startEstimateAt(start, destination), [destination]);
  const draw = useCallback(
    (group: LayerGroup) => {
      // Without a result, nothing is drawn. On a fixed heading the destination is passed as null,
      // which leaves out its marker even if the route has one.
      if (result) drawEstimate(group, result, isChase ? destination : null, place);
    },
    [result, isChase, destination, place],
  );
  useLayerGroup(draw);
  return <PickTool active onPick={pick} />;
}

/** Draws the estimated track, and the destination if the boat steers for it. */
function drawEstimate(
  group: LayerGroup,
  { points, arrived }: DrEstimate,
  destination: LatLng | null,
  place: PlaceOnChart,
) {
  const [first, ...otherPoints] = points;
  // The track is empty if the wind is unknown at the start point.
  if (!first) return;
  // Track and destination are unwrapped in one call, so that their longitudes continue from the
  // placed start. Handled separately, the two could end up a whole turn apart when the way crosses
  // 180°.
  const path = unwrapPath([place(first), ...otherPoints, ...(destination ? [destination] : [])]);
  const positions = path.map(({ lat, lng }) => ({ lat, lng }));
  const track = positions.slice(0, points.length);
  drawTrack(group, track, points);
  const end = track.at(-1);
  // The destination was appended after the track: with 21 points, indices 0 to 20 are the track
  // and 21 is the destination. The index gives undefined if none was appended.
  const destinationOnChart = positions[points.length];
  // A boat counts as arrived within 2 NM, so a gap can remain on the chart. The connecting line is
  // left out then, since it marks a destination that wasn't reached.
  if (end && destinationOnChart) drawDestination(group, destinationOnChart, arrived ? null : end);
}

/** Draws a line with a point for each whole hour. */
function drawTrack(group: LayerGroup, track: LatLng[], points: readonly DrTrackPoint[]) {
  // A track can be a single point, for example when the start is already within 2 NM of the
  // destination. Only its marker is drawn then.
  if (track.length > 1)
    polyline(track, {
      color: DR_ESTIMATE_COLOR,
      weight: 2.5,
      opacity: 0.9,
      dashArray: '2 5',
      interactive: false,
    }).addTo(group);
  for (const [i, position] of track.entries()) {
    // `track` and `points` run in parallel: the position on the chart comes from the first, the
    // time, speed and wind from the second.
    const point = points[i];
    const isStart = i === 0;
    if (!point || (!isStart && !isWholeHour(point))) continue;
    circleMarker(position, {
      radius: isStart ? 5 : 3,
      color: DR_ESTIMATE_COLOR,
      weight: 2,
      fillColor: isStart ? DR_ESTIMATE_COLOR : DARK,
      fillOpacity: 1,
    })
      .bindTooltip(pointText(point))
      .addTo(group);
  }
}

/** Draws the destination, and a line to it from the end of a track that doesn't reach it. */
function drawDestination(group: LayerGroup, destination: LatLng, trackEnd: LatLng | null) {
  circleMarker(destination, {
    radius: 6,
    color: DESTINATION_COLOUR,
    weight: 2.5,
    fillColor: DARK,
    fillOpacity: 1,
    interactive: false,
  }).addTo(group);
  if (trackEnd)
    polyline([trackEnd, destination], {
      color: DESTINATION_COLOUR,
      weight: 1,
      opacity: 0.5,
      dashArray: '3 6',
      interactive: false,
    }).addTo(group);
}

/**
 * The first speed is the boat's, the last one the true wind's. The time can do without decimals
 * because markers are drawn only for the start and whole hours.
 */
const pointText = ({ hoursFromStart, boatSpeed, motoring, twa, tws }: DrTrackPoint) =>
  `+${formatWithUnit(hoursFromStart, 'h', 0)} · ${formatNumber(boatSpeed, 1)} kts${motoring ? ' ⚙' : ''} · TWA ${Math.round(twa)}° · ${Math.round(tws)} kts`;
