import { TileLayer, WMSTileLayer } from 'react-leaflet';
import { SHOM_WMS_LAYER, shomWmsUrl } from '../../../common/shomCharts';
import { withOwnKey } from '../../../common/tileRelay';
import { service } from '../net/services';
import { BaseTiles } from './BaseTiles';
import { baseMapFor, CLOSEST_ZOOM, type MapStyle, SHOM_ATTRIBUTION } from './baseMaps';
import { comesThroughHost, tileTemplate } from './tileTemplate';

/** Opacity of a light base map on the black ground of the night. */
const NIGHT_OPACITY = 0.35;

/** Below the tiles of all other layers, also of those that were there before this base map was chosen. */
const Z_INDEX = 0;

interface BaseLayerProps {
  style: MapStyle;
  shomKey: string;
  /** Darkens the light maps. */
  isNight: boolean;
}

/** The tiles of the chosen base map. The charts of SHOM, the French hydrographic office, need the sailor's own key. */
export function BaseLayer({ style: chosenStyle, shomKey, isNight }: BaseLayerProps) {
  const style = isNight && chosenStyle === 'osm' ? 'dark' : chosenStyle;
  const opacity = isNight && style !== 'dark' ? NIGHT_OPACITY : 1;
  const shom = style === 'shom' ? shomWmsUrl(service('shomWms').url, shomKey) : '';
  if (shom) {
    if (comesThroughHost('shomWms')) {
      return (
        <TileLayer
          key="shom"
          url={withOwnKey(tileTemplate('shomWms'), shomKey)}
          maxZoom={CLOSEST_ZOOM}
          maxNativeZoom={18}
          attribution={SHOM_ATTRIBUTION}
          opacity={opacity}
          zIndex={Z_INDEX}
        />
      );
    }
    return (
      <WMSTileLayer
        url={shom}
        layers={SHOM_WMS_LAYER}
        format="image/png"
        version="1.3.0"
        transparent
        maxZoom={CLOSEST_ZOOM}
        maxNativeZoom={18}
        attribution={SHOM_ATTRIBUTION}
        opacity={opacity}
        zIndex={Z_INDEX}
      />
    );
  }
  const { key } = service('cartoTiles');
  // Without a key, the dark map's provider puts a watermark on its tiles. The street map is darkened instead.
  const isDarkened = style === 'dark' && !key;
  const map = baseMapFor(isDarkened ? 'osm' : style);
  const { fromPage = false } = service(map.service);
  return (
    <BaseTiles
      url={tileTemplate(map.service)}
      isReadable={fromPage}
      isDark={isDarkened}
      opacity={opacity}
      zIndex={Z_INDEX}
      attribution={map.attribution}
      maxZoom={CLOSEST_ZOOM}
      maxNativeZoom={map.maxZoom}
    />
  );
}
