import * as v from 'valibot';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { mercatorX, mercatorY } from '../../core/map/canvas/mercator';
import { service } from '../../core/net/services';

/** Pictures of the sea by Copernicus, the EU's programme for observing the Earth. */
export type CopernicusProduct = 'copernicusSeaLevel' | 'copernicusChlorophyll';

const TILE_PX = 256;
/** Zoom level of value requests: at lower ones the service has no values near a coast. */
const VALUE_ZOOM = 12;

/** The tile that holds a place, numbered as on any web map, and the place's pixel `i`, `j` in it. */
export function copernicusTileIndex({ lat, lng }: LatLng, zoom: number) {
  const pixel = (part: number) => Math.floor(part * 2 ** zoom * TILE_PX);
  const x = pixel(mercatorX(foldLongitude(lng)));
  const y = pixel(mercatorY(lat));
  return {
    tileCol: Math.floor(x / TILE_PX),
    tileRow: Math.floor(y / TILE_PX),
    i: x % TILE_PX,
    j: y % TILE_PX,
  };
}

const layerQuery = (product: CopernicusProduct, variable: string, time: string) =>
  `?service=WMTS&version=1.0.0&layer=${service(product).dataset}/${variable}&tilematrixset=EPSG:3857` +
  `&time=${time}`;

/** The address of a variable's tiles for one day, with `{z}`, `{x}` and `{y}` to fill in. */
export const tileUrlTemplate = (product: CopernicusProduct, variable: string, time: string) =>
  `${service(product).url}${layerQuery(product, variable, time)}&request=GetTile&style=cmap:viridis` +
  '&tilematrix={z}&tilerow={y}&tilecol={x}&format=image/png';

/** Path of the request for the value at a place. `FeatureValue` validates the response. */
export function valuePath(product: CopernicusProduct, variable: string, time: string, place: LatLng): string {
  const { tileCol, tileRow, i, j } = copernicusTileIndex(place, VALUE_ZOOM);
  return (
    `${layerQuery(product, variable, time)}&request=GetFeatureInfo&tilematrix=${VALUE_ZOOM}` +
    `&tilerow=${tileRow}&tilecol=${tileCol}&i=${i}&j=${j}&infoformat=application/json`
  );
}

/** The value at a place; null on land, right at the coast or below clouds. */
export const FeatureValue = v.pipe(
  v.object({
    features: v.tupleWithRest(
      [v.object({ properties: v.object({ value: v.nullable(v.number()) }) })],
      v.any(),
    ),
  }),
  v.transform(({ features }) => features[0].properties.value),
);

/** Path of the service's capabilities document. `NewestDay` reads the newest day from it. */
export const capabilitiesPath = (product: CopernicusProduct) =>
  `/${service(product).dataset}?SERVICE=WMTS&REQUEST=GetCapabilities&VERSION=1.0.0`;

/** The newest day that the service has, in its own notation. */
export const NewestDay = v.pipe(
  v.string(),
  v.transform((xml) => {
    const dimensions = xml.split('<Dimension>').slice(1);
    const time = dimensions.find((dimension) => /<ows:Identifier>\s*time\s*</.test(dimension)) ?? '';
    return /<Default>\s*(\d{4}-\d\d-\d\d[^<\s]*)\s*</.exec(time)?.[1] ?? '';
  }),
  v.check((time) => !Number.isNaN(Date.parse(time))),
);
