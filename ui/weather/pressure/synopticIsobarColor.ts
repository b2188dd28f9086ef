import { pressureColor } from '../../core/map/colourScales';

/** Colours for a dark chart, each with the lowest pressure that it stands for. */
const BRIGHT_COLOURS = [
  [1035, '#93c5fd'],
  [1025, '#60a5fa'],
  [1017, '#818cf8'],
  [1009, '#a78bfa'],
  [1001, '#fbbf24'],
  [993, '#f59e0b'],
  [985, '#fb923c'],
] as const;

/** Colour of an isobar on the synoptic chart. On a light chart it has the dark colour that all layers use for its pressure. */
export const synopticIsobarColor = (hPa: number, isOnLightChart: boolean) =>
  isOnLightChart
    ? pressureColor(hPa, true)
    : (BRIGHT_COLOURS.find(([from]) => hPa >= from)?.[1] ?? '#f87171');
