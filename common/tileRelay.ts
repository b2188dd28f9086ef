/**
 * Path of the host's relay for map tiles: "/tiles/seamarkTiles/9/256/178". It serves tile services without CORS, whose
 * pictures the page could show but not cache.
 */
export const TILE_RELAY_PATH = '/tiles/';

const OWN_KEY = 'own-key';

/** Adds the user's API key to a tile's address, or to the address template. */
export const withOwnKey = (address: string, key: string) =>
  `${address}?${OWN_KEY}=${encodeURIComponent(key)}`;

/** Reads that key from a request's query. */
export const ownKeyIn = (query: Record<string, string | undefined>) => query[OWN_KEY] ?? '';

/** Cache key of such a tile: the user's API key must not be stored. */
export const withoutOwnKey = (address: string) => address.split(`?${OWN_KEY}=`, 1)[0] ?? address;
