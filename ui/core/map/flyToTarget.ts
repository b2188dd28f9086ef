/** A wish to see a place. The same place wished for twice has two numbers. */
export interface FlyToTarget {
  lat: number;
  lng: number;
  zoom?: number;
  seq: number;
}
