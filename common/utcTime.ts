/** Converts between epoch milliseconds and the text form of forecast hours: "2026-12-20T06:00", always UTC. */

export const HOUR_MS = 3_600_000;
export const DAY_MS = 24 * HOUR_MS;

export const utcText = (timeMs: number) => new Date(timeMs).toISOString().slice(0, 16);

/** "2026-12-20" */
export const utcDate = (timeMs: number) => utcText(timeMs).slice(0, 10);

/** Epoch milliseconds of a text without a time zone; NaN for other texts. */
export const utcMs = (text: string) => Date.parse(`${text}Z`);

/** Epoch milliseconds of a time that is in UTC unless it names an offset. */
export const instantMs = (text: string) =>
  /(Z|[+-]\d\d:?\d\d)$/.test(text) ? Date.parse(text) : utcMs(text);
