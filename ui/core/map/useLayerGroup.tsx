import { type Layer, LayerGroup, type Map as LeafletMap, Marker } from 'leaflet';
import { createContext, useContext, useEffect, useRef } from 'react';
import { useMap } from 'react-leaflet';

/** By default Leaflet makes every marker focusable. Here only markers that react to keys set `keyboard`. */
Marker.mergeOptions({ keyboard: false });

/** The `order` of the layer around a component. The shell provides it. */
export const LayerOrder = createContext(0);

/** Base z-index of the panes: the lines and areas of all layers are above the tiles, all markers above those. */
const BASE_Z_INDEX = { overlayPane: 400, markerPane: 500 };

/** Leaflet's own panes, for drawings outside of a layer with an order. */
const DEFAULT_PANES = { overlayPane: 'overlayPane', markerPane: 'markerPane' };

/** Draws into panes of its own layer, so that the layers keep their order when one of them is redrawn. */
class OrderedGroup extends LayerGroup {
  private readonly panes: typeof DEFAULT_PANES;

  constructor(panes: typeof DEFAULT_PANES) {
    super();
    this.panes = panes;
  }

  override addLayer(layer: Layer): this {
    this.assignPane(layer);
    return super.addLayer(layer);
  }

  private assignPane(layer: Layer) {
    if (layer instanceof LayerGroup) layer.eachLayer((inner) => this.assignPane(inner));
    else if (layer.options.pane === 'overlayPane') layer.options.pane = this.panes.overlayPane;
    else if (layer.options.pane === 'markerPane') layer.options.pane = this.panes.markerPane;
  }
}

/** The names of a layer's panes, which are created for its first drawing. */
function panesOf(map: LeafletMap, order: number): typeof DEFAULT_PANES {
  if (order === 0) return DEFAULT_PANES;
  const createPane = (pane: keyof typeof DEFAULT_PANES) => {
    const name = `${pane}-${order}`;
    if (!map.getPane(name)) map.createPane(name).style.zIndex = String(BASE_Z_INDEX[pane] + order);
    return name;
  };
  return { overlayPane: createPane('overlayPane'), markerPane: createPane('markerPane') };
}

const nameOf = (element: Element | null | undefined) =>
  element?.querySelector('[aria-label]')?.getAttribute('aria-label') ?? null;

const markerElements = (group: LayerGroup) =>
  group.getLayers().flatMap((layer) => (layer instanceof Marker ? (layer.getElement() ?? []) : []));

/** The accessible name of the focused marker; null if none has the focus. */
function focusedIn(group: LayerGroup): string | null {
  return nameOf(markerElements(group).find((element) => element === document.activeElement));
}

/** After a redraw, focuses the marker with the same name. */
function restoreFocus(group: LayerGroup, name: string) {
  markerElements(group)
    .find((element) => nameOf(element) === name)
    ?.focus({ preventScroll: true });
}

/** Draws a layer. Can return a clean-up, such as for a timer or a listener on the map. */
type Draw =
  ((group: LayerGroup, map: LeafletMap) => void) | ((group: LayerGroup, map: LeafletMap) => () => void);

/**
 * Draws a layer with `draw` into a new Leaflet group, and again whenever `draw` changes: memoise it. The group is removed
 * before a redraw and with the component, after `draw`'s clean-up.
 */
export function useLayerGroup(draw: Draw) {
  const map = useMap();
  const order = useContext(LayerOrder);
  const focusedName = useRef<string>(null);
  useEffect(() => {
    const group = new OrderedGroup(panesOf(map, order)).addTo(map);
    const cleanUp = draw(group, map);
    if (focusedName.current) restoreFocus(group, focusedName.current);
    return () => {
      focusedName.current = focusedIn(group);
      if (typeof cleanUp === 'function') cleanUp();
      group.remove();
    };
  }, [map, order, draw]);
}
