/** The layer of French charts, in the projection of the chart's tiles. */
export const SHOM_WMS_LAYER = 'RASTER_MARINE_3857_WMSR';

/** Empty without a key. */
export function shomWmsUrl(address: string, key: string): string {
  return key && address.replace('{key}', encodeURIComponent(key));
}

/** From the equator to the edge of the square world, in metres of its projection. */
const HALF_WORLD_M = Math.PI * 6_378_137;
const TILE_PX = '256';

/** The address of the picture that covers one tile. */
export function shomTileUrl(address: string, key: string, z: number, x: number, y: number): string {
  const side = (2 * HALF_WORLD_M) / 2 ** z;
  const west = x * side - HALF_WORLD_M;
  const north = HALF_WORLD_M - y * side;
  const query = new URLSearchParams({
    service: 'WMS',
    request: 'GetMap',
    version: '1.3.0',
    layers: SHOM_WMS_LAYER,
    styles: '',
    format: 'image/png',
    transparent: 'true',
    width: TILE_PX,
    height: TILE_PX,
    crs: 'EPSG:3857',
    bbox: [west, north - side, west + side, north].join(','),
  });
  return `${shomWmsUrl(address, key)}?${query}`;
}
