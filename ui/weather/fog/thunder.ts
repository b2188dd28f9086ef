/** Risk of thunderstorms by CAPE, the energy of rising air in J/kg, highest first. Below the last level there is hardly any. */
const CAPE_LEVELS = [
  { id: 'extreme', fromCape: 4000, colour: '#dc2626' },
  { id: 'high', fromCape: 2500, colour: '#f97316' },
  { id: 'moderate', fromCape: 1000, colour: '#eab308' },
  { id: 'low', fromCape: 300, colour: '#a3e635' },
] as const;
export type CapeLevel = (typeof CAPE_LEVELS)[number];

/** The level of a value; null below the lowest. */
export const capeRiskLevel = (cape: number): CapeLevel | null =>
  CAPE_LEVELS.find(({ fromCape }) => cape >= fromCape) ?? null;
