import {
  divIcon,
  type LayerGroup,
  type Map as LeafletMap,
  type Marker,
  marker,
  type Point,
  polyline,
} from 'leaflet';
import { useCallback } from 'react';
import { compass8 } from '../../../common/compass';
import {
  chartLine,
  haversineNm,
  initialBearingDeg,
  type LatLng,
  unwrapLongitude,
} from '../../../common/sphere';
import { formatLatLng, formatLegNm, formatLetters } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { casedLine } from '../../core/map/casedLine';
import { escapeHtml } from '../../core/map/markup';
import { useCentreLongitude, useZoom } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useBoat } from '../../core/session/useBoat';
import { type SafeLeg, useSafeLegs } from '../passage/useSafeLegs';
import { map as texts } from './texts';
import styles from './UserRoutesLayer.module.css';
import type { UserRoute, UserWaypoint } from './userRoute';
import { simulationRoutes, useUserRoutes, visibleRoutes } from './useUserRoutes';

/**
 * The user's routes; during a demonstration only the one that came with it. The waypoints of the active one can be
 * dragged, and clicked away.
 */
export function UserRoutesLayer() {
  const isSimulated = useBoat((s) => s.isSimulated);
  const routes = useUserRoutes(isSimulated ? simulationRoutes : visibleRoutes);
  const activeRouteId = useUserRoutes((s) => s.activeRouteId);
  const safeLegs = useSafeLegs((s) => s.safeLegs);
  const centreLng = useCentreLongitude();
  const zoom = useZoom();
  const t = useText();
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      const toPixels = (at: LatLng) => map.project(at, zoom);
      for (const route of routes) {
        const active = route.id === activeRouteId;
        drawRoute(group, { route, active, safeLegs: active ? safeLegs : [], centreLng, toPixels, t });
      }
    },
    [routes, activeRouteId, safeLegs, centreLng, zoom, t],
  );
  useLayerGroup(draw);
  return null;
}

interface Drawn {
  route: UserRoute;
  active: boolean;
  /** Of the active route only. */
  safeLegs: readonly SafeLeg[];
  centreLng: number;
  toPixels: (at: LatLng) => Point;
  t: TextLookup;
}

/** A leg that is led round land. */
const SAFE = '#4ade80';
const MARKER_PX = 24;
const ROOM_PX = 32;
const LABEL_PX = 64;

function drawRoute(group: LayerGroup, drawn: Drawn) {
  const { route, active, safeLegs, centreLng } = drawn;
  const { waypoints } = route;
  const direct: LatLng[][] = [];
  for (const [i, to] of waypoints.entries()) {
    const from = waypoints[i - 1];
    if (!from) continue;
    const start = { lat: from.lat, lng: unwrapLongitude(from.lng, centreLng) };
    const end = { lat: to.lat, lng: unwrapLongitude(to.lng, start.lng) };
    const safeLeg = safeLegs[i - 1];
    if (safeLeg?.status === 'success') drawSafeLeg(group, start, end, route, safeLeg);
    else appendLeg(direct, start, end);
    labelLeg(group, start, end, drawn);
  }
  const look = active ? { weight: 4, opacity: 1 } : { weight: 2, opacity: 0.6 };
  for (const line of direct) {
    casedLine(chartLine(line), { ...look, color: route.color, interactive: false }).addTo(group);
  }
  for (const i of standingFree(waypoints.map(drawn.toPixels))) waypointMarker(i, drawn).addTo(group);
}

/** The waypoints that get a marker at this zoom: both ends, and those that don't overlap another. */
function standingFree(pixels: readonly Point[]): number[] {
  const cell = ({ x, y }: Point) => `${Math.round(x / ROOM_PX)},${Math.round(y / ROOM_PX)}`;
  const last = pixels.length - 1;
  const taken = new Set(pixels.slice(-1).map(cell));
  return [...pixels.keys()].filter((i) => {
    const place = cell(pixels[i] as Point);
    const free = i === 0 || i === last || !taken.has(place);
    taken.add(place);
    return free;
  });
}

/** Joins consecutive legs into one line, because a track has hundreds. */
function appendLeg(lines: LatLng[][], start: LatLng, end: LatLng) {
  const last = lines.at(-1);
  const tip = last?.at(-1);
  if (last && tip?.lat === start.lat && tip.lng === start.lng) last.push(end);
  else lines.push([start, end]);
}

function drawSafeLeg(group: LayerGroup, start: LatLng, end: LatLng, { color }: UserRoute, leg: SafeLeg) {
  const straight = { color, weight: 1, opacity: 0.2, dashArray: '4 8', interactive: false };
  polyline(chartLine([start, end]), straight).addTo(group);
  const [first, ...rest] = leg.points;
  const way = first ? [{ ...first, lng: unwrapLongitude(first.lng, start.lng) }, ...rest] : [];
  casedLine(chartLine(way), { color: SAFE, weight: 4, interactive: false }).addTo(group);
}

function labelLeg(group: LayerGroup, start: LatLng, end: LatLng, { route, active, toPixels }: Drawn) {
  if (toPixels(start).distanceTo(toPixels(end)) < LABEL_PX) return; // too short for a label at this zoom
  const distance = formatLegNm(haversineNm(start.lat, start.lng, end.lat, end.lng));
  const html = `<span style="color: ${route.color}; opacity: ${active ? 1 : 0.8}">${distance}</span>`;
  marker([(start.lat + end.lat) / 2, (start.lng + end.lng) / 2], {
    icon: divIcon({ className: styles.distance, html, iconSize: [0, 0] }),
    interactive: false,
    zIndexOffset: -1000,
  }).addTo(group);
}

function waypointMarker(i: number, drawn: Drawn): Marker {
  const { route, active, centreLng } = drawn;
  const waypoint = route.waypoints[i] as UserWaypoint;
  const look = active ? styles.active : styles.resting;
  const html = `<span class="${look}" style="--route: ${route.color}" aria-label="WPT ${i + 1}">${i + 1}</span>`;
  const drawnMarker = marker([waypoint.lat, unwrapLongitude(waypoint.lng, centreLng)], {
    icon: divIcon({ className: styles.waypoint, html, iconSize: [i < 99 ? MARKER_PX : 32, MARKER_PX] }),
    draggable: active,
    keyboard: active,
  });
  drawnMarker.bindTooltip(waypointTooltip(i, drawn), { direction: 'top', offset: [0, -12] });
  if (!active) return drawnMarker;
  const { moveWaypoint, removeWaypoint } = useUserRoutes.getState();
  return drawnMarker
    .on('dragend', () => {
      const { lat, lng } = drawnMarker.getLatLng();
      moveWaypoint(route.id, waypoint.id, lat, lng);
    })
    .on('click', () => removeWaypoint(route.id, waypoint.id));
}

function waypointTooltip(i: number, { route, active, t }: Drawn): string {
  const { lat, lng } = route.waypoints[i] as UserWaypoint;
  const next = route.waypoints[i + 1];
  const course = next && Math.round(initialBearingDeg(lat, lng, next.lat, next.lng)) % 360;
  const lines = [
    `<b style="--scale: ${route.color}" class="scaled">${escapeHtml(route.name)} – WPT ${i + 1}</b>`,
    formatLatLng(lat, lng, 4),
    course === undefined
      ? t(texts.finalWaypoint)
      : `${t(texts.headingTo)} <b>${course}°</b> (${formatLetters(compass8(course))} → WPT ${i + 2})`,
  ];
  if (active) lines.push(`${t(texts.dragToMove)} · ${t(texts.clickToRemove)}`);
  return lines.join('<br>');
}
