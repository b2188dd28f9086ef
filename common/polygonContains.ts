type Position = readonly number[];

/**
 * Whether a position lies in a polygon, given as its outline followed by its holes. Points on the northern and eastern edges
 * are inside, those on the others outside, so a point on the common edge of two chart cells belongs to only one.
 */
export function polygonContains(rings: readonly (readonly Position[])[], [x = 0, y = 0]: Position): boolean {
  let inside = false;
  for (const ring of rings) {
    for (let i = 1; i < ring.length; i++) {
      const [ax = 0, ay = 0] = ring[i - 1] as Position;
      const [bx = 0, by = 0] = ring[i] as Position;
      if (ay >= y !== by >= y && x <= ax + ((y - ay) / (by - ay)) * (bx - ax)) inside = !inside;
    }
  }
  return inside;
}
