import { TileLayer } from 'react-leaflet';
import { CLOSEST_ZOOM } from '../core/map/baseMaps';
import { service } from '../core/net/services';

/** Buoys, beacons and lights, above every base map. Most tiles hold none and don't exist. */
export function SeamarkTiles() {
  return (
    <TileLayer
      url={service('seamarkTiles').url}
      attribution='&copy; <a href="https://www.openseamap.org">OpenSeaMap</a> contributors'
      maxZoom={CLOSEST_ZOOM}
      maxNativeZoom={18}
      opacity={0.8}
      zIndex={2}
    />
  );
}
