/** Something on a canvas, in pixels from its frame's corner. */
export interface Mark<T> {
  of: T;
  x: number;
  y: number;
  radius: number;
}
