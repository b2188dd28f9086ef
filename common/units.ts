/** Knots in a metre per second. */
export const KNOTS_PER_MPS = 1.94384;
