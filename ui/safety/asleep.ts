/**
 * Longest gap between two looks; a hidden page is throttled to one a minute. After a longer one the computer has
 * slept, or its clock was set: that time counts for nothing.
 */
export const ASLEEP_MS = 90_000;
