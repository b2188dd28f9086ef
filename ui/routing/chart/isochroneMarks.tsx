import { Bounds, divIcon, type LayerGroup, type Map as LeafletMap, marker } from 'leaflet';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import type { TextLookup } from '../../core/i18n/texts';
import type { Rectangle } from '../../core/map/canvas/chartText';
import { escapeHtml } from '../../core/map/markup';
import { waitName } from '../../planning/routes/shownWaypoint';
import type { IsochroneResult, RoutedRoute } from '../isochroneResult';
import styles from '../routing.module.css';
import { waitsOf } from '../waits';
import { waitText } from '../waitText';

/** Coordinates on the chart. The longitude can lie beyond 180 degrees, in the next copy of the world. */
type ChartPosition = [lat: number, lng: number];

/** Converts a position to the coordinates at which it is drawn. */
export type ToChart = (position: LatLng) => ChartPosition;

/** Returns the function that maps positions to the copy of the world closest to the chart's centre. */
export function chartProjection({ directRoute: { points } }: IsochroneResult, centreLng: number): ToChart {
  const middle = unwrapLongitude(points[Math.floor(points.length / 2)]?.lng ?? 0, centreLng);
  return ({ lat, lng }) => [lat, unwrapLongitude(lng, middle)];
}

type Pixels = [number, number];

const LETTER_PX = 7;
const LINE_PX = 16;
/** Anchors of labels: the labelled position, measured from the upper left corner of the label. */
const BESIDE: Pixels = [-6, 8];
export const BELOW: Pixels = [-16, -10];

const widthPx = (text: string) => LETTER_PX * text.length + 8;

/** Anchor of a label at the end of a route: centred above or below it, on the side that the last leg leaves free. */
export function atEnd(text: string, [latBefore]: ChartPosition, [latAtEnd]: ChartPosition): Pixels {
  return [widthPx(text) / 2, latBefore < latAtEnd ? LINE_PX + 12 : -12];
}

/**
 * Collision test for labels on the chart. The `reserve…` functions return false or null if another label already has
 * the space, so reserve the most important labels first.
 */
export function labelRoom(map: LeafletMap) {
  const takenBoxes: Bounds[] = [];
  /** Boxes of this layer's own labels, in pixels from the world's north-west corner. */
  const ownBoxes: Rectangle[] = [];
  const reserveBox = (position: ChartPosition, size: Pixels, anchor: Pixels): Bounds | null => {
    const corner = map.project(position).subtract(anchor);
    const box = new Bounds(corner, corner.add(size));
    if (takenBoxes.some((other) => other.overlaps(box))) return null;
    takenBoxes.push(box);
    return box;
  };
  const reserve = (position: ChartPosition, size: Pixels, anchor: Pixels): boolean => {
    const corner = reserveBox(position, size, anchor)?.getTopLeft();
    if (corner) ownBoxes.push({ left: corner.x, top: corner.y, width: size[0], height: size[1] });
    return corner !== undefined;
  };
  return {
    ownBoxes,
    reserve,
    /** Reserves space for a `chartLabel` with one line. */
    reserveLabel: (position: ChartPosition, text: string, anchor = BESIDE) =>
      reserve(position, [widthPx(text), LINE_PX], anchor),
    /** Keeps space free for a text of another layer that is centred on the position. */
    keepFree: (position: ChartPosition, text: string) =>
      reserveBox(position, [widthPx(text), LINE_PX], [widthPx(text) / 2, LINE_PX / 2]),
    /** Reserves space for a `chartLabel` right or left of its position. Returns the anchor. */
    reserveSide: (position: ChartPosition, text: string): Pixels | null => {
      const sides: Pixels[] = [BESIDE, [widthPx(text) + 6, 8]];
      return sides.find((anchor) => reserve(position, [widthPx(text), LINE_PX], anchor)) ?? null;
    },
    distancePx: (from: ChartPosition, to: ChartPosition) => map.project(from).distanceTo(map.project(to)),
  };
}
export type LabelRoom = ReturnType<typeof labelRoom>;

/** A label beside its position. An array of texts makes several lines. */
export const chartLabel = (colour: string, lines: string | readonly string[], iconAnchor: Pixels = BESIDE) =>
  divIcon({
    className: `face ${styles.label}`,
    html: `<span class="scaled" style="--scale:${colour}">${[lines].flat().map(escapeHtml).join('<br>')}</span>`,
    iconSize: [0, 0],
    iconAnchor,
  });

export const WAIT_COLOUR = '#ffa947';
const WAIT_PX = 20;

/** Reserves the space of the marks for waits, where the boat stops for better weather or a fair stream. They are always drawn. */
export function reserveWaits(route: RoutedRoute, toChart: ToChart, room: LabelRoom, t: TextLookup) {
  for (const wait of waitsOf(route)) {
    const width = 1.5 * WAIT_PX + LETTER_PX * waitName(wait.hours, t).length;
    room.reserve(toChart(wait), [width, WAIT_PX], [WAIT_PX / 2, WAIT_PX / 2]);
  }
}

/** Marks each wait with a pause sign. The hours are written beside the sign, because a waypoint may cover it. */
export function drawWaits(group: LayerGroup, route: RoutedRoute, toChart: ToChart, t: TextLookup) {
  for (const wait of waitsOf(route)) {
    const name = escapeHtml(waitName(wait.hours, t));
    const icon = divIcon({
      className: `face ${styles.wait}`,
      html: `<svg viewBox="0 0 20 20" width="${WAIT_PX}" height="${WAIT_PX}" aria-hidden="true"><circle cx="10" cy="10" r="9"/><path d="M7.5 6v8M12.5 6v8"/></svg>${name}`,
      iconSize: undefined,
      iconAnchor: [WAIT_PX / 2, WAIT_PX / 2],
    });
    marker(toChart(wait), { icon, zIndexOffset: -100 })
      .bindTooltip(escapeHtml(waitText(wait, t)), { className: 'wrapped-tooltip' })
      .addTo(group);
  }
}
