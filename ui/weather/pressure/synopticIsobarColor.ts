import { pressureColor } from '../../core/map/colourScales';

/** The colours on a dark chart, each with its lowest pressure. */
const COLOURS = [
  [1035, '#93c5fd'],
  [1025, '#60a5fa'],
  [1017, '#818cf8'],
  [1009, '#a78bfa'],
  [1001, '#fbbf24'],
  [993, '#f59e0b'],
  [985, '#fb923c'],
] as const;

/** Colour of an isobar on the synoptic chart. On a light chart the usual colours of pressure are used, which are more legible. */
export const synopticIsobarColor = (hPa: number, dark: boolean) =>
  dark ? pressureColor(hPa, true) : (COLOURS.find(([from]) => hPa >= from)?.[1] ?? '#f87171');
