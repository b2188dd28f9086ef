const SIZES: readonly [upToZoom: number, px: number][] = [
  [7, 26],
  [8, 30],
  [9, 34],
  [10, 38],
  [12, 44],
  [14, 50],
];

/** Size of a harbour's mark at a zoom level. */
export const markerSizePx = (zoom: number) => SIZES.find(([upTo]) => zoom <= upTo)?.[1] ?? 56;
