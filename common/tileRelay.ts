/**
 * Path of the host's relay for map tiles: "/tiles/seamarkTiles/9/256/178". It is for tile services without CORS, whose images
 * the page could show but not cache.
 */
export const TILE_RELAY_PATH = '/tiles/';

const OWN_KEY = 'own-key';

/** Adds the user's API key to a tile's address, or to the address template. */
export const withOwnKey = (address: string, key: string) =>
  `${address}?${OWN_KEY}=${encodeURIComponent(key)}`;

/** Reads the user's API key from a request's query. */
export const ownKeyIn = (query: Record<string, string | undefined>) => query[OWN_KEY] ?? '';

/**
 * Removes the user's API key from a tile's address. The result is the tile's cache key, because the API key must not be stored.
 */
export const withoutOwnKey = (address: string) => address.split(`?${OWN_KEY}=`, 1)[0] ?? address;
