/** One transparent pixel, for where a chart has nothing. */
export const EMPTY_TILE = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYGBgAAAABQABijPjAAAAAABJRU5ErkJggg==',
  'base64',
);
