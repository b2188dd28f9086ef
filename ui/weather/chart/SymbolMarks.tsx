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

export interface PlacedSymbol extends LatLng {
  symbol: ChartSymbol;
  /** Worked out between places that have data, or behind something that matters more. */
  faded?: boolean;
  /** Written when the pointer comes to it. */
  tooltip: () => string;
}

const FADED = 0.45;
/** How far beyond the view symbols are drawn, as a part of it. */
const MARGIN = 0.2;

const iconOf = ({ html, width, height }: ChartSymbol) =>
  divIcon({ className: 'weather-symbol', html, iconSize: [width, height] });

/** Whatever else answers the pointer on the chart. */
const OTHERS = '.leaflet-interactive, .leaflet-popup, .leaflet-control';

/**
 * Updates the weather symbols in sight. While the forecast plays, the marks are reused and only their pictures
 * change: creating one costs ten times as much. They cover half of the sea, so the pointer goes through them, and a press
 * reaches what it would reach without them.
 */
export class SymbolMarks {
  private readonly group: LayerGroup;
  private readonly map: LeafletMap;
  private readonly told = tooltip({ direction: 'top' });
  private readonly marks = new Map<string, { mark: Marker; of: PlacedSymbol }>();
  private symbols: readonly PlacedSymbol[] = [];
  /** The mark below the pointer. */
  private pointed: string | null = null;
  private readonly listeners: LeafletEventHandlerFnMap = {
    moveend: () => this.draw(),
    mouseout: () => this.point(null),
    popupopen: () => this.point(null),
    // A finger has no other way to ask.
    click: ({ containerPoint }) => this.point(this.hasTool() ? null : this.markAt(containerPoint)),
  };
  private readonly gone = new AbortController();

  constructor(group: LayerGroup, map: LeafletMap) {
    this.group = group;
    this.map = map;
    map.on(this.listeners);
    map
      .getContainer()
      .addEventListener('mousemove', (event) => this.follow(event), { signal: this.gone.signal });
  }

  stop() {
    this.map.off(this.listeners);
    this.gone.abort();
    this.told.remove();
  }

  show(symbols: readonly PlacedSymbol[]) {
    this.symbols = symbols;
    this.draw();
  }

  private draw() {
    const inSight = this.map.getBounds().pad(MARGIN);
    const centre = this.map.getCenter().lng;
    const gone = new Set(this.marks.keys());
    for (const of of this.symbols) {
      const at = { lat: of.lat, lng: unwrapLongitude(of.lng, centre) };
      if (!inSight.contains(at)) continue;
      const key = `${at.lat},${at.lng}`;
      gone.delete(key);
      const known = this.marks.get(key);
      if (known) this.change(known, of);
      else this.marks.set(key, { mark: this.add(at, of), of });
    }
    for (const key of gone) {
      const known = this.marks.get(key);
      if (known) this.group.removeLayer(known.mark);
      this.marks.delete(key);
    }
    this.point(this.pointed);
  }

  private add(at: LatLng, { symbol, faded }: PlacedSymbol): Marker {
    const mark = marker(at, { icon: iconOf(symbol), opacity: faded ? FADED : 1, interactive: false });
    mark.addTo(this.group);
    mark.getElement()?.setAttribute('aria-hidden', 'true'); // a screen reader would read hundreds of pictures
    return mark;
  }

  private change(known: { mark: Marker; of: PlacedSymbol }, of: PlacedSymbol) {
    const { symbol, faded } = known.of;
    const element = known.mark.getElement();
    if (symbol.width !== of.symbol.width || symbol.height !== of.symbol.height)
      known.mark.setIcon(iconOf(of.symbol));
    else if (element && symbol.html !== of.symbol.html) element.innerHTML = of.symbol.html;
    if (faded !== of.faded) known.mark.setOpacity(of.faded ? FADED : 1);
    known.of = of;
  }

  private readonly hasTool = () => this.map.getContainer().dataset.tool !== undefined;

  private follow(event: MouseEvent) {
    if (event.buttons > 0) return; // the chart is being dragged
    const isTaken = this.hasTool() || (event.target as Element).closest(OTHERS);
    this.point(isTaken ? null : this.markAt(this.map.mouseEventToContainerPoint(event)));
  }

  /** The symbol at a point of the chart, the nearest one where they overlap. */
  private markAt(point: Point): string | null {
    let [nearest, nearestPx]: [string | null, number] = [null, Number.POSITIVE_INFINITY];
    for (const [key, { mark, of }] of this.marks) {
      const { x, y } = this.map.latLngToContainerPoint(mark.getLatLng()).subtract(point);
      const isHit = Math.abs(x) <= of.symbol.width / 2 && Math.abs(y) <= of.symbol.height / 2;
      if (isHit && Math.hypot(x, y) < nearestPx) [nearest, nearestPx] = [key, Math.hypot(x, y)];
    }
    return nearest;
  }

  /** Tells of a mark for as long as the pointer is there. */
  private point(key: string | null) {
    const known = key === null ? undefined : this.marks.get(key);
    this.pointed = known ? key : null;
    if (!known) return void this.told.remove();
    const at = known.mark.getLatLng();
    this.told.options.offset = [0, -known.of.symbol.height / 2];
    if (!this.told.getLatLng()?.equals(at)) this.told.setLatLng(at);
    this.told.setContent(known.of.tooltip()).addTo(this.map);
  }
}
