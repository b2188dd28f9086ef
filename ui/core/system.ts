/** This computer's operating system, for instructions that differ between them. */
export const SYSTEM =
  ({ Mac: 'macos', Win: 'windows' } as const)[globalThis.navigator?.platform?.slice(0, 3)] ?? 'linux';
