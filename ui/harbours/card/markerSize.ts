const SIZES: readonly [upToZoom: number, px: number][] = [
  [7, 26],
  [8, 30],
  [9, 34],
  [10, 38],
  [12, 44],
  [14, 50],
];

/** The marks grow as the chart comes closer. */
export const markerSizePx = (zoom: number) => SIZES.find(([upTo]) => zoom <= upTo)?.[1] ?? 56;
