/** Two that were made in the same millisecond, by whatever window, stay two. */
export const newId = (prefix: string, now: number) => `${prefix}-${now}-${crypto.randomUUID().slice(0, 8)}`;
