import {
  type Circle,
  circle,
  divIcon,
  type FeatureGroup,
  type LayerGroup,
  type Map as LeafletMap,
  type Marker,
  marker,
  type Polyline,
  polyline,
} from 'leaflet';
import { normalizeAngle180 } from '../../../common/angles';
import { type LatLng, unwrapLongitude, unwrapPath } from '../../../common/sphere';
import { formatNumber } from '../../core/i18n/format';
import { LETS_MENU_THROUGH } from '../../core/map/ChartMenu';
import { casedLine } from '../../core/map/casedLine';
import { escapeHtml } from '../../core/map/markup';
import type { Boat, BoatPosition } from '../../core/session/useBoat';
import styles from './OwnShipLayer.module.css';
import {
  cogVectorEnd,
  driftText,
  formatOwnShipDms,
  OWN_SHIP_HEADING_LINE_PX,
  type TrailPoint,
  trailStretches,
  withTrailPoint,
} from './ownShipMarks';

const OWN_SHIP_ICON_SIZE = 96;
const OWN_SHIP_TRAIL_INTERVAL_MS = 10_000;
/** Minimum position error for which a circle is drawn. */
const MIN_ACCURACY_M = 5;
/** A less accurate position, such as the network's guess, doesn't belong to the trail. */
const COARSEST_IN_TRAIL_M = 200;
const ABOVE_ALL_MARKERS = 10_000;

const COURSE_COLOUR = '#60a5fa';
const TRAIL_COLOUR = '#eab308';

export interface ShownShip {
  boat: Boat & { position: BoatPosition };
  /** Label under the boat when its position is old or simulated. */
  caution?: string;
  name: string;
  /** The word for drift, in the sailor's language. */
  drift: string;
}

/** A turn by this angle moves the end of the heading line by two pixels, less than the line's width. */
const VISIBLE_TURN_DEG = 1.5;

/** Returns the heading to draw. A compass is never still, and each change makes the browser draw the chart anew. */
const withoutUnrest = (drawn: number | null, now: number | null) =>
  drawn === null || now === null || Math.abs(normalizeAngle180(now - drawn)) >= VISIBLE_TURN_DEG
    ? now
    : drawn;

/** The boat on the chart. Its parts are created once and then moved, because the instruments update several times a second. */
export class OwnShipDrawing {
  private readonly group: LayerGroup;
  private readonly map: LeafletMap;
  private readonly trailIntervalMs: number;
  private ship: Marker | null = null;
  private course: FeatureGroup | null = null;
  private accuracy: Circle | null = null;
  private trail: TrailPoint[] = [];
  private readonly trailLines: Polyline[] = [];
  private shown: ShownShip | null = null;
  private heading: number | null = null;
  private rotation = 0;

  constructor(group: LayerGroup, map: LeafletMap, isSimulated: boolean) {
    this.group = group;
    this.map = map;
    this.trailIntervalMs = isSimulated ? 0 : OWN_SHIP_TRAIL_INTERVAL_MS; // the simulated boat sails ten times as fast
  }

  show(ship: ShownShip): void {
    const { boat } = ship;
    const { course, position } = boat;
    this.heading = withoutUnrest(this.heading, boat.heading);
    const { heading } = this;
    const place = { lat: position.lat, lng: unwrapLongitude(position.lng, this.map.getCenter().lng) };
    if ((position.accuracyM ?? 0) <= COARSEST_IN_TRAIL_M) this.extendTrail(place);
    this.course = this.updateCourse(place, cogVectorEnd(place, boat));
    this.showAccuracy(place, position.accuracyM);
    this.shown = ship;
    this.rotation = heading ?? course ?? this.rotation;
    this.moveShip(place, this.rotation, ship.caution ?? '');
  }

  private moveShip(place: LatLng, rotation: number, caution: string): void {
    if (!this.ship) {
      const icon = divIcon({
        className: `${styles.box} ${LETS_MENU_THROUGH}`,
        html: ownShipIconHtml(rotation),
        iconSize: [OWN_SHIP_ICON_SIZE, OWN_SHIP_ICON_SIZE],
      });
      this.ship = marker(place, { icon, zIndexOffset: ABOVE_ALL_MARKERS })
        .bindTooltip(() => (this.shown ? ownShipTooltipHtml(this.shown) : ''), {
          direction: 'top',
          offset: [0, -24],
          className: styles.tooltip,
        })
        // The chart's menu opens for the boat's position.
        .on('contextmenu', ({ originalEvent, latlng }) =>
          this.map.fire('contextmenu', { originalEvent, latlng }),
        )
        .addTo(this.group);
    }
    this.ship.setLatLng(place);
    const [ship, label] = this.ship.getElement()?.children ?? [];
    if (!(ship instanceof HTMLElement) || !label) return;
    ship.style.transform = rotationCss(rotation);
    ship.classList.toggle(styles.headed ?? '', this.heading !== null);
    ship.classList.toggle(styles.notNow ?? '', caution !== '');
    if (label.textContent !== caution) label.textContent = caution;
    if (this.ship.isTooltipOpen()) this.ship.getTooltip()?.update();
  }

  /** Moves the course line, creates it when there is none, or removes it when `to` is null. Returns the line. */
  private updateCourse(from: LatLng, to: LatLng | null): FeatureGroup | null {
    const line = this.course;
    if (!to) {
      if (line) this.group.removeLayer(line);
      return null;
    }
    const path = unwrapPath([from, to]);
    if (line)
      return this.isSameOnScreen(line, path)
        ? line
        : line.eachLayer((part) => (part as Polyline).setLatLngs(path));
    const newLine = casedLine(path, { color: COURSE_COLOUR, weight: 2, opacity: 0.8, dashArray: '6 4' });
    newLine.eachLayer((part) => {
      (part as Polyline).options.interactive = false;
    });
    return newLine.addTo(this.group);
  }

  /** Whether a line would move by less than a pixel. The position changes by centimetres all the time. */
  private isSameOnScreen(line: FeatureGroup, path: readonly LatLng[]): boolean {
    const [polyline] = line.getLayers() as Polyline[];
    const drawnPath = (polyline?.getLatLngs() ?? []) as LatLng[];
    const pixelOf = (point: LatLng) => this.map.latLngToLayerPoint(point);
    return path.every((point, i) => {
      const drawn = drawnPath[i];
      return drawn && pixelOf(drawn).distanceTo(pixelOf(point)) < 1;
    });
  }

  private showAccuracy(place: LatLng, accuracyM: number | null): void {
    if (accuracyM === null || accuracyM <= MIN_ACCURACY_M) {
      if (this.accuracy) this.group.removeLayer(this.accuracy);
      this.accuracy = null;
      return;
    }
    const style = { color: COURSE_COLOUR, weight: 1, opacity: 0.3, fillOpacity: 0.08, interactive: false };
    this.accuracy ??= circle(place, { radius: accuracyM, ...style }).addTo(this.group);
    this.accuracy.setLatLng(place).setRadius(accuracyM);
  }

  private extendTrail({ lat, lng }: LatLng): void {
    const now = Date.now();
    const last = this.trail.at(-1);
    if (last && now - last.ts < this.trailIntervalMs) return;
    this.trail = withTrailPoint(this.trail, { lat, lng, ts: now });
    // Unwrapped from the newest point, which is on the visible copy of the world.
    const stretches = trailStretches(unwrapPath(this.trail.toReversed()).reverse(), now);
    for (const [i, { path, opacity }] of stretches.entries()) {
      this.trailLines[i] ??= polyline([], { color: TRAIL_COLOUR, weight: 2, interactive: false }).addTo(
        this.group,
      );
      this.trailLines[i].setLatLngs(path).setStyle({ opacity });
    }
    for (const line of this.trailLines.splice(stretches.length)) this.group.removeLayer(line);
  }
}

const rotationCss = (degrees: number) => `rotate(${Math.round(degrees)}deg)`;

/** A hull seen from above, and below it an empty label for the caution. */
export function ownShipIconHtml(rotationDeg: number): string {
  const hull = 'M16 3C20.5 8 22 13 22 18V26Q22 28.5 19.5 28.5H12.500Q10 28.500 10 26V18C10 13 11.500 8 16 3Z';
  const line = `M16 16V${16 - OWN_SHIP_HEADING_LINE_PX / 1.5}`; // a unit of the drawing has 1.5 pixels
  return `<div class="${styles.ship}" style="transform: ${rotationCss(rotationDeg)}">
<svg viewBox="-44 -44 120 120" aria-hidden="true">
<path class="${styles.heading} ${styles.casing}" d="${line}"/><path class="${styles.heading}" d="${line}"/>
<path class="${styles.hull}" d="${hull}"/><path class="${styles.outline}" d="${hull}"/>
<path d="M16 6V27" stroke="#ca8a04" stroke-width=".6" opacity=".6"/>
<ellipse cx="16" cy="23" rx="3.200" ry="3.600" fill="#ca8a04" opacity=".6"/><circle cx="16" cy="6.500" r="1" fill="#fff"/>
</svg></div><span class="${styles.caution}"></span>`;
}

/** The boat's tooltip: position, heading, course and speeds, as far as they are known. */
export function ownShipTooltipHtml({ name, boat, caution, drift }: ShownShip): string {
  const { position, heading, course, speed, speedThroughWater } = boat;
  const lat = formatOwnShipDms(position.lat, 'N', 'S');
  const lng = formatOwnShipDms(position.lng, 'E', 'W');
  const driftAngle = driftText(boat);
  return [
    `<b class="${styles.name} scaled" style="--scale: #facc15">${escapeHtml(name)}</b>`,
    `${lat}&nbsp; ${lng}`,
    caution && escapeHtml(caution),
    heading !== null && `HDG ${Math.round(heading) % 360}°`,
    course !== null && `COG ${Math.round(course) % 360}°`,
    speed !== null && `SOG ${formatNumber(speed, 1)} kts`,
    speedThroughWater !== null && `STW ${formatNumber(speedThroughWater, 1)} kts`,
    driftAngle && `${escapeHtml(drift)} ${driftAngle}`,
  ]
    .filter(Boolean)
    .join('<br>');
}
