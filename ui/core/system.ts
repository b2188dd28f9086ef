/** What this computer runs, as far as it changes what the sailor is told. */
export const SYSTEM =
  ({ Mac: 'macos', Win: 'windows' } as const)[globalThis.navigator?.platform?.slice(0, 3)] ?? 'linux';
