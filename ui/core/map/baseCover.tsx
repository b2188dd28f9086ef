import type { LeafletEvent, LeafletEventHandlerFnMap, Map as LeafletMap, TileEvent } from 'leaflet';
import { useEffect, useMemo } from 'react';
import { useMap } from 'react-leaflet';

/** Fired on the map when `isCovered` changes. */
export const COVER_CHANGE = 'coverchange';

const coveredMaps = new WeakSet<LeafletMap>();

/** Whether the tiles of the base map fill the view, so that nothing below them can be seen. */
export const isCovered = (map: LeafletMap): boolean => coveredMaps.has(map);

function setCovered(map: LeafletMap, isOn: boolean) {
  if (isOn === isCovered(map)) return;
  if (isOn) coveredMaps.add(map);
  else coveredMaps.delete(map);
  map.fire(COVER_CHANGE);
}

/** Event handlers for a base map with opaque tiles. They keep `isCovered` up to date while the view is mounted. */
export function useCoverHandlers(): LeafletEventHandlerFnMap {
  const map = useMap();
  useEffect(() => () => setCovered(map, false), [map]);
  return useMemo(() => {
    const failedTiles = new Set<HTMLElement>();
    const update = ({ target: layer }: LeafletEvent) =>
      setCovered(map, !layer.isLoading() && failedTiles.size === 0);
    return {
      loading: update,
      load: update,
      tileerror: ({ tile }) => failedTiles.add(tile),
      tileunload(event: TileEvent) {
        if (failedTiles.delete(event.tile)) update(event);
      },
    };
  }, [map]);
}
