import { type Layer, LayerGroup, type Map as LeafletMap, Path } from 'leaflet';
import { createContext, useContext, useEffect } from 'react';
import { useMap } from 'react-leaflet';

/** A layer's place in the drawing order of the chart, given by the table of layers. */
export const LayerOrder = createContext(0);

/** Lines and areas of all layers stand above the tiles and below markers. */
const LOWEST_PANE = 400;

/** Puts lines and areas into a pane of their layer, so that one that redraws doesn't come to lie on top. */
class OrderedGroup extends LayerGroup {
  private readonly pane: string;

  constructor(pane: string) {
    super();
    this.pane = pane;
  }

  override addLayer(layer: Layer): this {
    this.intoPane(layer);
    return super.addLayer(layer);
  }

  private intoPane(layer: Layer) {
    if (layer instanceof LayerGroup) layer.eachLayer((inner) => this.intoPane(inner));
    else if (layer instanceof Path && layer.options.pane === 'overlayPane') layer.options.pane = this.pane;
  }
}

function paneOf(map: LeafletMap, order: number): string {
  if (order === 0) return 'overlayPane';
  const name = `layer-${order}`;
  if (!map.getPane(name)) map.createPane(name).style.zIndex = String(LOWEST_PANE + order);
  return name;
}

/** May answer what to do before the group goes: stop a timer, take a listener off the map. */
type Draw =
  ((group: LayerGroup, map: LeafletMap) => void) | ((group: LayerGroup, map: LeafletMap) => () => void);

/**
 * Gives a layer one group to draw into, and draws anew whenever `draw` changes. The group and all in it
 * go when the layer goes; what `draw` returns is called before.
 */
export function useLayerGroup(draw: Draw) {
  const map = useMap();
  const order = useContext(LayerOrder);
  useEffect(() => {
    const group = new OrderedGroup(paneOf(map, order)).addTo(map);
    const stop = draw(group, map);
    return () => {
      if (typeof stop === 'function') stop();
      group.remove();
    };
  }, [map, order, draw]);
}
