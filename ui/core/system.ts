/** Phones and tablets, which call themselves Macs or Linux computers. */
export const IS_HANDHELD =
  /Android|iPhone|iPad|iPod/.test(globalThis.navigator?.userAgent ?? '') ||
  (globalThis.navigator?.platform === 'MacIntel' && (globalThis.navigator?.maxTouchPoints ?? 0) > 1);

/** iPhone and iPad: there an installed web application has a storage of its own. */
export const IS_APPLE_HANDHELD = IS_HANDHELD && !/Android/.test(globalThis.navigator?.userAgent ?? '');

/**
 * Whether an SVG filter reaches all that the browser draws. Only Chromium does that, and only Chromium has this field (over
 * https or on this computer).
 */
export const HAS_SVG_FILTERS = 'userAgentData' in (globalThis.navigator ?? {});

/** This computer's operating system, for instructions that depend on it. */
export const SYSTEM =
  ({ Mac: 'macos', Win: 'windows' } as const)[globalThis.navigator?.platform?.slice(0, 3)] ?? 'linux';
