import {
  divIcon,
  type LayerGroup,
  type LeafletEventHandlerFnMap,
  type Map as LeafletMap,
  type Marker,
  marker,
  type Point,
  tooltip,
} from 'leaflet';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import type { ChartSymbol } from './symbols';

/** A symbol at its place on the chart. */
export interface PlacedSymbol extends LatLng {
  symbol: ChartSymbol;
  /** Drawn faintly, because its values are interpolated or a routed passage lies in front. */
  faded?: boolean;
  /** Called when the pointer is over the symbol. Returns HTML. */
  tooltip: () => string;
}

const FADED_OPACITY = 0.45;
/** Margin around the view in which symbols are drawn too, as a fraction of its size. */
const MARGIN = 0.2;

const iconOf = ({ html, width, height }: ChartSymbol) =>
  divIcon({ className: 'weather-symbol', html, iconSize: [width, height] });

/** Everything else on the chart that reacts to the pointer. */
const OTHER_TARGETS = '.leaflet-interactive, .leaflet-popup, .leaflet-control';

/**
 * Draws the visible weather symbols as markers. While the forecast plays, markers are reused and only their icons change,
 * which is ten times as fast as creating them. They don't take pointer events, because they cover half of the sea and a click
 * must reach what lies below. Tooltips come from a hit test of their own.
 */
export class SymbolMarks {
  private readonly group: LayerGroup;
  private readonly map: LeafletMap;
  private readonly openTooltip = tooltip({ direction: 'top' });
  private readonly marks = new Map<string, { mark: Marker; drawn: PlacedSymbol }>();
  private symbols: readonly PlacedSymbol[] = [];
  /** Key of the marker under the pointer. */
  private pointedKey: string | null = null;
  private readonly listeners: LeafletEventHandlerFnMap = {
    moveend: () => this.draw(),
    mouseout: () => this.showTooltip(null),
    popupopen: () => this.showTooltip(null),
    // On a touch screen there is no hovering.
    click: ({ containerPoint }) => this.showTooltip(this.hasTool() ? null : this.markAt(containerPoint)),
  };
  private readonly stopped = new AbortController();

  constructor(group: LayerGroup, map: LeafletMap) {
    this.group = group;
    this.map = map;
    map.on(this.listeners);
    map
      .getContainer()
      .addEventListener('mousemove', (event) => this.onMouseMove(event), { signal: this.stopped.signal });
  }

  stop() {
    this.map.off(this.listeners);
    this.stopped.abort();
    this.openTooltip.remove();
  }

  show(symbols: readonly PlacedSymbol[]) {
    this.symbols = symbols;
    this.draw();
  }

  private draw() {
    const drawnBounds = this.map.getBounds().pad(MARGIN);
    const centre = this.map.getCenter().lng;
    const staleKeys = new Set(this.marks.keys());
    for (const placedSymbol of this.symbols) {
      const position = { lat: placedSymbol.lat, lng: unwrapLongitude(placedSymbol.lng, centre) };
      if (!drawnBounds.contains(position)) continue;
      const key = `${position.lat},${position.lng}`;
      staleKeys.delete(key);
      const entry = this.marks.get(key);
      if (entry) this.change(entry, placedSymbol);
      else this.marks.set(key, { mark: this.add(position, placedSymbol), drawn: placedSymbol });
    }
    for (const key of staleKeys) {
      const entry = this.marks.get(key);
      if (entry) this.group.removeLayer(entry.mark);
      this.marks.delete(key);
    }
    this.showTooltip(this.pointedKey);
  }

  private add(position: LatLng, { symbol, faded }: PlacedSymbol): Marker {
    const mark = marker(position, {
      icon: iconOf(symbol),
      opacity: faded ? FADED_OPACITY : 1,
      interactive: false,
    });
    mark.addTo(this.group);
    mark.getElement()?.setAttribute('aria-hidden', 'true'); // otherwise a screen reader reads hundreds of icons
    return mark;
  }

  /** Changes only what differs from the drawn symbol. */
  private change(entry: { mark: Marker; drawn: PlacedSymbol }, next: PlacedSymbol) {
    const { mark, drawn } = entry;
    const element = mark.getElement();
    const hasSameSize =
      drawn.symbol.width === next.symbol.width && drawn.symbol.height === next.symbol.height;
    if (!hasSameSize) mark.setIcon(iconOf(next.symbol));
    else if (element && drawn.symbol.html !== next.symbol.html) element.innerHTML = next.symbol.html;
    if (drawn.faded !== next.faded) mark.setOpacity(next.faded ? FADED_OPACITY : 1);
    entry.drawn = next;
  }

  private readonly hasTool = () => this.map.getContainer().dataset.tool !== undefined;

  private onMouseMove(event: MouseEvent) {
    if (event.buttons > 0) return; // the chart is being dragged
    const isTaken = this.hasTool() || (event.target as Element).closest(OTHER_TARGETS);
    this.showTooltip(isTaken ? null : this.markAt(this.map.mouseEventToContainerPoint(event)));
  }

  /** Hit test: the key of the symbol at a point of the chart, the nearest one where they overlap. */
  private markAt(point: Point): string | null {
    let nearestKey: string | null = null;
    let nearestPx = Number.POSITIVE_INFINITY;
    for (const [key, { mark, drawn }] of this.marks) {
      const { x, y } = this.map.latLngToContainerPoint(mark.getLatLng()).subtract(point);
      const isHit = Math.abs(x) <= drawn.symbol.width / 2 && Math.abs(y) <= drawn.symbol.height / 2;
      const distancePx = Math.hypot(x, y);
      if (!isHit || distancePx >= nearestPx) continue;
      nearestKey = key;
      nearestPx = distancePx;
    }
    return nearestKey;
  }

  /** Shows the tooltip of a marker, or with null none. */
  private showTooltip(key: string | null) {
    const entry = key === null ? undefined : this.marks.get(key);
    this.pointedKey = entry ? key : null;
    if (!entry) {
      this.openTooltip.remove();
      return;
    }
    const { mark, drawn } = entry;
    const position = mark.getLatLng();
    this.openTooltip.options.offset = [0, -drawn.symbol.height / 2];
    if (!this.openTooltip.getLatLng()?.equals(position)) this.openTooltip.setLatLng(position);
    this.openTooltip.setContent(drawn.tooltip()).addTo(this.map);
  }
}
