/**
 * From one look to the next, which a hidden page takes once a minute. After a longer time the computer has slept, or its
 * clock was set: what has passed meanwhile counts for nothing.
 */
export const ASLEEP_MS = 90_000;
