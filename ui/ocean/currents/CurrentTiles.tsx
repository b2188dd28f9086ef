import { TileLayer, WMSTileLayer } from 'react-leaflet';
import { HOUR_MS } from '../../../common/utcTime';
import { service } from '../../core/net/services';
import { hourShown, useShown } from '../../core/session/useShown';

/** The moment that the chart shows, at the beginning of a model's step. */
function useStep(hours: number): string {
  const at = useShown(hourShown);
  return new Date(Math.floor(at / (hours * HOUR_MS)) * hours * HOUR_MS).toISOString();
}

/** Pictures of the surface currents in the Channel and the Bay of Biscay. */
export function ShomSurfaceCurrentsLayer() {
  const time = useStep(1);
  return (
    <WMSTileLayer
      key={time}
      url={service('shomCurrents').url}
      params={
        {
          layers: 'HYDRODYN-SURF_HYCOM3D-SURF_R1000_MANGASC/u:v-mag',
          format: 'image/png',
          transparent: true,
          version: '1.1.1',
          time,
        } as { layers: string }
      }
      opacity={0.6}
      attribution='&copy; <a href="https://data.shom.fr">SHOM</a>'
    />
  );
}

/** Pictures of the surface currents of all oceans. */
export function CmemsCurrentsLayer() {
  const time = useStep(6);
  return (
    <TileLayer
      key={time}
      url={`${service('copernicusCurrents').url}&time=${time}`}
      opacity={0.5}
      attribution='&copy; <a href="https://marine.copernicus.eu">Copernicus Marine Service</a>'
    />
  );
}
