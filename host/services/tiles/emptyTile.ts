/** A transparent PNG of one pixel, sent where a chart has no tile. */
export const EMPTY_TILE = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYGBgAAAABQABijPjAAAAAABJRU5ErkJggg==',
  'base64',
);
