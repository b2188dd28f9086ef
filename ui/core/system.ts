/** This computer's operating system, for instructions that depend on it. */
export const SYSTEM =
  ({ Mac: 'macos', Win: 'windows' } as const)[globalThis.navigator?.platform?.slice(0, 3)] ?? 'linux';
