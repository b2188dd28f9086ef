/** WMS layer of the French nautical charts (SHOM) in Web Mercator, the projection of map tiles. */
export const SHOM_WMS_LAYER = 'RASTER_MARINE_3857_WMSR';

/** Base address of the WMS with the user's key; empty without a key. */
export function shomWmsUrl(address: string, key: string): string {
  return key && address.replace('{key}', encodeURIComponent(key));
}

/** Half the width of the Web Mercator world, in metres. */
const HALF_WORLD_M = Math.PI * 6_378_137;
const TILE_PX = '256';

/** WMS request for the image of one map tile. */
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
