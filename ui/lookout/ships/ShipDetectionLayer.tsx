import { type LayerGroup, type Map as LeafletMap, polygon } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { destinationPointNm, haversineNm, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { formatWithUnit } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import type { ChartLine } from '../../core/map/canvas/paintLines';
import { drawArrowHead } from '../../core/map/canvas/shapes';
import { MovingMarks } from '../../core/map/MovingMarks';
import { escapeHtml } from '../../core/map/markup';
import { useZoom } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { headingLineEnd } from '../../onboard/ship/ownShipMarks';
import { cameraBlindReasons, comparison, shipDetection as texts } from '../lookoutTexts';
import { formatBearing16 } from './formatBearing16';
import {
  DEMONSTRATED_ANGLE_DEG,
  type SeenShip,
  type Sight,
  shipColour,
  useShipDetections,
} from './useShipDetections';

/** Distance at which the camera sees a large ship. It can't measure how far off a ship is. */
const SIGHT_NM = 1.5;
const STEP_DEG = 5;

interface ShownShip extends SeenShip, LatLng {
  bearing: number;
  boatPosition: LatLng;
}

/** End of the line towards a ship: at the range of sight, but outside the boat's own mark when the chart is zoomed out. */
function lineEnd(boatPosition: LatLng, bearing: number, zoom: number): LatLng {
  const markEdge = headingLineEnd(boatPosition, bearing, zoom);
  if (haversineNm(boatPosition.lat, boatPosition.lng, markEdge.lat, markEdge.lng) > SIGHT_NM) return markEdge;
  const [lat, lng] = destinationPointNm(boatPosition.lat, boatPosition.lng, bearing, SIGHT_NM);
  return { lat, lng };
}

/** The ships with a place on the chart: their position by AIS, or the end of a line in their direction. */
function shownShips({ ships, boatPosition }: Sight, zoom: number): ShownShip[] {
  if (!boatPosition) return [];
  return ships.flatMap((ship) => {
    const { bearing, ais } = ship;
    if (bearing === null) return [];
    const { lat, lng } = ais?.target ?? lineEnd(boatPosition, bearing, zoom);
    return [{ ...ship, bearing, boatPosition, lat, lng }];
  });
}

const SHIP: MarkLook<ShownShip> = {
  draw(context, ship) {
    const colour = shipColour(ship);
    if (!ship.ais) return drawArrowHead(context, ship.bearing, colour);
    context.beginPath();
    context.arc(0, 0, 14, 0, 2 * Math.PI);
    context.strokeStyle = colour;
    context.lineWidth = 2;
    context.stroke();
  },
  radiusPx: 14,
};

const linesOf = (ship: ShownShip): ChartLine[] => [
  { path: [ship.boatPosition, ship], colour: shipColour(ship), width: 2, dash: [6, 4], isCased: true },
];

function tooltipHtml({ ais, isDark, bearing, confidence }: ShownShip, t: TextLookup): string {
  const title = isDark ? t(texts.darkVessel) : ais?.target.name || t(texts.ship);
  return [
    `<b class="scaled" style="--scale: ${shipColour({ isDark })}">${escapeHtml(title)}</b>`,
    `${t(texts.bearing)} ${formatBearing16(bearing)} · ${formatWithUnit(100 * confidence, '%', 0)}`,
    ais ? `MMSI: ${ais.target.mmsi}` : t(texts.noDistance),
  ].join('<br>');
}

/** The chart layer "Detection": the ships that the camera sees, in their direction from the boat. */
export function ShipDetectionLayer() {
  const t = useText();
  const sight = useShipDetections((s) => s.sight);
  const zoom = useZoom();
  const ships = useMemo(() => (sight ? shownShips(sight, zoom) : []), [sight, zoom]);
  const shipTooltip = useCallback((ship: ShownShip) => tooltipHtml(ship, t), [t]);
  useReportState(useMissingShipsState());
  useFieldOfView(sight);
  return <MovingMarks marks={ships} look={SHIP} linesOf={linesOf} tooltipHtml={shipTooltip} />;
}

/** Why the layer shows no ships, or may lack some; otherwise null. */
function useMissingShipsState(): AnswerState | null {
  const t = useText();
  const running = useShipDetections((s) => s.running);
  const blindReason = useShipDetections((s) => (s.health ? s.health.blind : 'starting'));
  const noBearings = useShipDetections((s) => s.sight?.noBearings);
  const isDemonstration = useShipDetections((s) => s.health?.isDemonstration);
  const lacksPosition = useShipDetections((s) => s.sight?.boatPosition === null);
  return useMemo(() => {
    if (!running) return { phase: 'nothing', reason: t(texts.off) };
    if (blindReason) {
      const phase = blindReason === 'lost' ? 'failed' : 'nothing';
      return { phase, reason: t(cameraBlindReasons[blindReason]) };
    }
    const missingReason =
      noBearings ??
      (lacksPosition ? comparison.noPosition : null) ??
      (isDemonstration ? comparison.demonstration : null);
    return missingReason ? { phase: 'nothing', reason: t(missingReason) } : null;
  }, [running, blindReason, noBearings, lacksPosition, isDemonstration, t]);
}

/** Draws the sector that the camera looks at, when the boat's position and heading and the angle of view are known. */
function useFieldOfView(sight: Sight | null) {
  const { boatPosition = null, heading = null } = sight ?? {};
  const angle = useShipDetections((s) => (s.demonstration ? DEMONSTRATED_ANGLE_DEG : s.camera?.viewAngleDeg));
  // Rounded, so that the sector isn't redrawn for each metre.
  const [lat, lng] = boatPosition
    ? [boatPosition.lat, boatPosition.lng].map((degrees) => Number(degrees.toFixed(4)))
    : [];
  const roundedHeading = heading === null ? null : Math.round(heading);
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      if (!angle || roundedHeading === null || lat === undefined || lng === undefined) return;
      const centreLng = map.getCenter().lng;
      const steps = Math.ceil(angle / STEP_DEG);
      const arc = Array.from({ length: steps + 1 }, (_, i) =>
        destinationPointNm(lat, lng, roundedHeading - angle / 2 + (i * angle) / steps, SIGHT_NM),
      );
      const outline = [[lat, lng] as const, ...arc].map(([pointLat, pointLng]) => ({
        lat: pointLat,
        lng: unwrapLongitude(pointLng, centreLng),
      }));
      polygon(outline, {
        color: '#3b82f6',
        weight: 1,
        dashArray: '4 4',
        fillOpacity: 0.06,
        interactive: false,
      }).addTo(group);
    },
    [lat, lng, roundedHeading, angle],
  );
  useLayerGroup(draw);
}
