import * as v from 'valibot';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { mercatorX, mercatorY } from '../../core/map/canvas/mercator';
import { service } from '../../core/net/services';

export type CopernicusProduct = 'copernicusSeaLevel' | 'copernicusChlorophyll';

const TILE_PX = 256;
/** Farther out the service has no value near a coast. */
const VALUE_LEVEL = 12;

/** The tile of a level that holds a place, numbered as on any web map, and the place's pixel in it. */
export function copernicusTileIndex({ lat, lng }: LatLng, level: number) {
  const pixel = (part: number) => Math.floor(part * 2 ** level * TILE_PX);
  const [x, y] = [pixel(mercatorX(foldLongitude(lng))), pixel(mercatorY(lat))];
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

/** The address of a layer's pictures of a day. */
export const picturesOf = (product: CopernicusProduct, variable: string, time: string) =>
  `${service(product).url}${layerQuery(product, variable, time)}&request=GetTile&style=cmap:viridis` +
  '&tilematrix={z}&tilerow={y}&tilecol={x}&format=image/png';

export function valuePath(product: CopernicusProduct, variable: string, time: string, at: LatLng): string {
  const { tileCol, tileRow, i, j } = copernicusTileIndex(at, VALUE_LEVEL);
  return (
    `${layerQuery(product, variable, time)}&request=GetFeatureInfo&tilematrix=${VALUE_LEVEL}` +
    `&tilerow=${tileRow}&tilecol=${tileCol}&i=${i}&j=${j}&infoformat=application/json`
  );
}

/** Null where there is none: on land, at a coast, or below clouds. */
export const FeatureValue = v.pipe(
  v.object({
    features: v.tupleWithRest(
      [v.object({ properties: v.object({ value: v.nullable(v.number()) }) })],
      v.any(),
    ),
  }),
  v.transform(({ features }) => features[0].properties.value),
);

export const daysPath = (product: CopernicusProduct) =>
  `/${service(product).dataset}?SERVICE=WMTS&REQUEST=GetCapabilities&VERSION=1.0.0`;

/** The newest day that the service has, as it writes it. */
export const NewestDay = v.pipe(
  v.string(),
  v.transform((xml) => {
    const dimensions = xml.match(/<Dimension>[\s\S]*?<\/Dimension>/g) ?? [];
    const time = dimensions.find((dimension) => /<ows:Identifier>\s*time\s*</.test(dimension)) ?? '';
    return /<Default>\s*(\d{4}-\d\d-\d\d[^<\s]*)\s*</.exec(time)?.[1] ?? '';
  }),
  v.check((time) => !Number.isNaN(Date.parse(time))),
);
