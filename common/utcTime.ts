/** Forecast hours are written one way everywhere: "2026-12-20T06:00", always UTC. */

export const HOUR_MS = 3_600_000;
export const DAY_MS = 24 * HOUR_MS;

export const utcText = (timeMs: number) => new Date(timeMs).toISOString().slice(0, 16);

/** "2026-12-20" */
export const utcDate = (timeMs: number) => utcText(timeMs).slice(0, 10);

/** NaN for a text of another form. */
export const utcMs = (text: string) => Date.parse(`${text}Z`);

/** Of a time in UTC that may or may not name its zone. */
export const instantMs = (text: string) =>
  /(Z|[+-]\d\d:?\d\d)$/.test(text) ? Date.parse(text) : utcMs(text);
