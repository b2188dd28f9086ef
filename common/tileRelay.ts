/**
 * Below it, at the page's own address, the host gives the tiles of services whose pictures no page may read:
 * "/tiles/seamarkTiles/9/256/178". Only what can be read can be kept.
 */
export const TILE_RELAY_PATH = '/tiles/';

const OWN_KEY = 'own-key';

/** The address of a tile, or of all of them, that the service gives only to who has a key. */
export const withOwnKey = (address: string, key: string) =>
  `${address}?${OWN_KEY}=${encodeURIComponent(key)}`;

export const ownKeyIn = (query: Record<string, string | undefined>) => query[OWN_KEY] ?? '';

/** What such a tile is kept under: the sailor's key gets into no store. */
export const withoutOwnKey = (address: string) => address.split(`?${OWN_KEY}=`, 1)[0] ?? address;
