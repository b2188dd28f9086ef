import { type Layer, LayerGroup, type Map as LeafletMap, Marker } from 'leaflet';
import { createContext, useContext, useEffect, useRef } from 'react';
import { useMap } from 'react-leaflet';

/** The keyboard stops only at markers that answer to it; those ask for it. */
Marker.mergeOptions({ keyboard: false });

/** A layer's place in the drawing order of the chart, given by the table of layers. */
export const LayerOrder = createContext(0);

/** Lines and areas of all layers stand above the tiles, the markers of all layers above those. */
const LOWEST_PANES = { overlayPane: 400, markerPane: 500 };

/** Puts what is drawn into panes of its layer, so that one that redraws doesn't come to lie on top. */
class OrderedGroup extends LayerGroup {
  private readonly panes: typeof NO_PANES;

  constructor(panes: typeof NO_PANES) {
    super();
    this.panes = panes;
  }

  override addLayer(layer: Layer): this {
    this.intoPane(layer);
    return super.addLayer(layer);
  }

  private intoPane(layer: Layer) {
    if (layer instanceof LayerGroup) layer.eachLayer((inner) => this.intoPane(inner));
    else if (layer.options.pane === 'overlayPane') layer.options.pane = this.panes.overlayPane;
    else if (layer.options.pane === 'markerPane') layer.options.pane = this.panes.markerPane;
  }
}

const NO_PANES = { overlayPane: 'overlayPane', markerPane: 'markerPane' };

function panesOf(map: LeafletMap, order: number): typeof NO_PANES {
  if (order === 0) return NO_PANES;
  const own = (pane: keyof typeof NO_PANES) => {
    const name = `${pane}-${order}`;
    if (!map.getPane(name)) map.createPane(name).style.zIndex = String(LOWEST_PANES[pane] + order);
    return name;
  };
  return { overlayPane: own('overlayPane'), markerPane: own('markerPane') };
}

const nameOf = (element: Element | null | undefined) =>
  element?.querySelector('[aria-label]')?.getAttribute('aria-label') ?? null;

const markerElements = (group: LayerGroup) =>
  group.getLayers().flatMap((layer) => (layer instanceof Marker ? (layer.getElement() ?? []) : []));

/** The name of the focused marker, so that it is focused again after a redraw. */
function focusedIn(group: LayerGroup): string | null {
  return nameOf(markerElements(group).find((element) => element === document.activeElement));
}

function focusAgain(group: LayerGroup, name: string) {
  markerElements(group)
    .find((element) => nameOf(element) === name)
    ?.focus({ preventScroll: true });
}

/** May return a clean-up for when the group is removed: stop a timer, take a listener off the map. */
type Draw =
  ((group: LayerGroup, map: LeafletMap) => void) | ((group: LayerGroup, map: LeafletMap) => () => void);

/**
 * Gives a layer one group to draw into, and redraws whenever `draw` changes. The group is removed with the layer; the
 * clean-up that `draw` returns is called before.
 */
export function useLayerGroup(draw: Draw) {
  const map = useMap();
  const order = useContext(LayerOrder);
  const focused = useRef<string>(null);
  useEffect(() => {
    const group = new OrderedGroup(panesOf(map, order)).addTo(map);
    const stop = draw(group, map);
    if (focused.current) focusAgain(group, focused.current);
    return () => {
      focused.current = focusedIn(group);
      if (typeof stop === 'function') stop();
      group.remove();
    };
  }, [map, order, draw]);
}
