/** Returns an id that begins with the time. The random part keeps ids of the same millisecond apart. */
export const newId = (prefix: string, now: number) => `${prefix}-${now}-${crypto.randomUUID().slice(0, 8)}`;
