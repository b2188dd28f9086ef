import { pressureColor } from '../../core/map/colourScales';

/** From this pressure on, on a dark chart. */
const COLOURS = [
  [1035, '#93c5fd'],
  [1025, '#60a5fa'],
  [1017, '#818cf8'],
  [1009, '#a78bfa'],
  [1001, '#fbbf24'],
  [993, '#f59e0b'],
  [985, '#fb923c'],
] as const;

/** Finer steps than the pressure's usual colours; on a light chart those, which stand out there. */
export const synopticIsobarColor = (hPa: number, dark: boolean) =>
  dark ? pressureColor(hPa, true) : (COLOURS.find(([from]) => hPa >= from)?.[1] ?? '#f87171');
