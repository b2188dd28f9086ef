/**
 * Below it, at the page's own address, the host gives the tiles of services whose pictures no page may read:
 * "/tiles/seamarkTiles/9/256/178". Only what can be read can be kept.
 */
export const TILE_RELAY_PATH = '/tiles/';
