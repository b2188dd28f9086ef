/** Hectopascals from which a fall of the pressure is a danger, by the hours that it takes. */
export const DANGEROUS_FALL_HPA = { 3: 6, 6: 8 } as const;
