import { TileLayer } from 'react-leaflet';
import { service } from '../core/net/services';

/** Buoys, beacons and lights, above every base map. Most tiles hold none and don't exist. */
export function SeamarkTiles() {
  return (
    <TileLayer
      url={service('seamarkTiles').url}
      attribution='&copy; <a href="https://www.openseamap.org">OpenSeaMap</a> contributors'
      maxZoom={18}
      opacity={0.8}
      zIndex={2}
    />
  );
}
